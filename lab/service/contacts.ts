// The address book: contacts of one's own, and those that an organisation shares.
import { randomUUID } from 'node:crypto';
import { type Call, mayText, needText, Refusal, type Route, route } from '../web/Router.ts';
import { callersOf } from './identify.ts';
import { isAddress } from './Mailbox.ts';
import { roleIn } from './machines.ts';
import { needSharingRight } from './organizations.ts';
import type { Account, Contact } from './records.ts';
import type { World } from './World.ts';

export function contactRoutes(world: World): Route[] {
  const { account: signedIn } = callersOf(world);

  // For a shared contact only membership counts, whatever the role; having created it gives no
  // access once one has left the organisation. A private contact is visible to its owner alone.
  const isVisible = (account: Account, { ownerId, organizationId }: Contact) =>
    organizationId ? roleIn(world, account, organizationId) !== null : ownerId === account.id;

  // An unknown contact and one that the caller may not see get the same 404, so the answer doesn't
  // reveal that the latter exists.
  const find = (call: Call, account: Account): Contact => {
    const contact = world.contacts.find(({ id }) => id === call.part('id'));
    if (!contact || !isVisible(account, contact)) throw new Refusal(404, 'No such contact.');
    return contact;
  };

  // For changes, where seeing a contact isn't enough: the caller also needs the sharing right for
  // the organisation that it belongs to now.
  const findOwn = (call: Call, account: Account): Contact => {
    const contact = find(call, account);
    needSharingRight(world, account, contact.organizationId);
    return contact;
  };

  // The form sends all that it shows, so what a call leaves out was emptied.
  const fieldsOf = (call: Call) => {
    // Trimmed before it is cut to 100 characters. A name of nothing but spaces becomes empty and
    // is refused below.
    const name = needText(call, 'name').trim().slice(0, 100);
    const machineId = needText(call, 'machineId');
    if (!name || !/^\d{9}$/.test(machineId)) {
      throw new Refusal(400, 'A contact needs a name and a nine-digit ID.');
    }
    const email = mayText(call, 'email');
    if (email && !isAddress(email)) throw new Refusal(400, 'This is no e-mail address.');
    // All four fields are always there, null when left out, so in a PATCH they overwrite the old
    // values. A bad form throws before the assignment, which leaves the contact as it was.
    return { name, machineId, email, phone: mayText(call, 'phone') };
  };

  // The list of everyone who marked the contact is held back, as is its owner. The caller only
  // learns whether `id` is in that list.
  const toRecord = ({ ownerId: _, favoriteOf, ...contact }: Contact, id: string) => ({
    ...contact,
    isFavorite: favoriteOf.includes(id),
  });

  // The list is filtered before it is cut, so the limit counts only contacts that the caller may
  // see. A limit that is missing, zero or not a number becomes 100.
  return [
    route('GET', '/contacts', signedIn, ({ query }, { account }) => ({
      data: world.contacts
        .filter((contact) => isVisible(account, contact))
        .slice(0, Number(query.limit) || 100)
        .map((contact) => toRecord(contact, account.id)),
    })),

    route('POST', '/contacts', signedIn, (call, { account }) => {
      const organizationId = mayText(call, 'organizationId');
      needSharingRight(world, account, organizationId);
      const more = { id: randomUUID(), ownerId: account.id, organizationId, favoriteOf: [] };
      const contact = { ...fieldsOf(call), ...more };
      world.contacts.push(contact);
      return toRecord(contact, account.id);
    }),

    route('PATCH', '/contacts/:id', signedIn, (call, { account }) =>
      toRecord(Object.assign(findOwn(call, account), fieldsOf(call)), account.id),
    ),

    route('DELETE', '/contacts/:id', signedIn, (call, { account }) => {
      const contact = findOwn(call, account);
      world.contacts = world.contacts.filter((other) => other !== contact);
    }),

    route('POST', '/contacts/:id/favorite', signedIn, (call, { account }) => {
      const contact = find(call, account);
      // Takes the caller out and compares lengths. With ["a", "b"] and caller "b", `others` is
      // ["a"], shorter than before, so it was a favourite and ["a"] stays. Caller "c" shortens
      // nothing and is added. `find` is enough here, as the mark concerns only the caller.
      const others = contact.favoriteOf.filter((id) => id !== account.id);
      const wasFavorite = others.length < contact.favoriteOf.length;
      contact.favoriteOf = wasFavorite ? others : [...others, account.id];
      return toRecord(contact, account.id);
    }),

    route('PATCH', '/contacts/:id/organization', signedIn, (call, { account }) => {
      // A move needs the right on both sides: `findOwn` checks the organisation that the contact
      // leaves, and the call below the one that it joins. Without an `organizationId` the contact
      // becomes private.
      const contact = findOwn(call, account);
      const organizationId = mayText(call, 'organizationId');
      needSharingRight(world, account, organizationId);
      // Whoever takes it out of the organisation keeps it.
      Object.assign(contact, { organizationId, ownerId: account.id });
      return toRecord(contact, account.id);
    }),
  ];
}
