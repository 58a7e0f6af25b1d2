// What was done on machines: the notes that technicians write, and the remote sessions of the past.
import { randomUUID } from 'node:crypto';
import { asNumber } from '../../src/common/json.ts';
import { type Call, mayText, needText, Refusal, type Route, route } from '../web/Router.ts';
import { callersOf } from './identify.ts';
import { mayReach, roleIn } from './machines.ts';
import { needSharingRight } from './organizations.ts';
import type { Account, Intervention, RemoteSession } from './records.ts';
import type { World } from './World.ts';

/**
 * Serves two kinds of records about a machine: interventions, which accounts write and change
 * here, and remote sessions, which are only read here. The closures at the top decide who sees
 * what, and the routes below share them, so the rules for reading and changing stand in one place.
 * A change goes through `findOwn` first, then through `fieldsOf`. Times are kept in milliseconds,
 * and the two record functions at the end turn them into ISO text on the way out.
 */
export function historyRoutes(world: World): Route[] {
  const { account: signedIn, participant } = callersOf(world);

  // A note with an organisation belongs to its members, whatever their role, and its author loses
  // sight of it on leaving. A note without one is its author's alone.
  const mayRead = (account: Account, { accountId, organizationId }: Intervention) =>
    organizationId ? roleIn(world, account, organizationId) !== null : accountId === account.id;

  /** Past sessions show to whoever viewed, and to those who reach the machine. */
  const sessionsFor = (account: Account) =>
    world.remoteSessions
      .filter(({ viewerAccountId, machineClientId }) => {
        // When the machine is no longer known, only the viewer still sees the session.
        const machine = world.machineOf(machineClientId);
        return viewerAccountId === account.id || (machine && mayReach(world, account, machine));
      })
      .sort((one, other) => other.startedAt - one.startedAt)
      .map((session) => sessionRecord(world, session));

  // Returns the stored record itself, not a copy: PATCH writes into it with `Object.assign`, and
  // DELETE finds it again by identity.
  const findOwn = (call: Call, account: Account): Intervention => {
    // Both IDs must fit, so a note's ID under another machine's path finds nothing.
    const found = world.interventions.find(
      ({ id, machineClientId }) =>
        id === call.part('id') && machineClientId === call.part('clientId'),
    );
    // A note that the caller may not read gets the same answer as one that doesn't exist. Whoever
    // may read it but is a plain member of its organisation passes here and is refused with 403 on
    // the next line. Private notes have no organisation, so that second check lets them through.
    if (!found || !mayRead(account, found)) throw new Refusal(404, 'No such intervention.');
    needSharingRight(world, account, found.organizationId);
    return found;
  };

  // The form sends all that it shows, so what a call leaves out was emptied.
  const fieldsOf = (call: Call) => ({
    title: needText(call, 'title').slice(0, 200),
    notes: mayText(call, 'notes', 2000),
    category: needText(call, 'category'),
    durationSeconds: asNumber(call.body.durationSeconds) ?? null,
  });

  return [
    // A host reports how each question to its user ended; tests read that among the calls received.
    route('POST', '/sessions/consent', participant, (call) => {
      needText(call, 'machineClientId');
    }),

    route('GET', '/sessions/history', signedIn, ({ query }, { account }) =>
      sessionsFor(account).slice(0, Number(query.limit) || 200),
    ),

    route('GET', '/machines/:clientId/interventions', signedIn, (call, { account }) => {
      const clientId = call.part('clientId');
      return {
        interventions: world.interventions
          .filter((note) => note.machineClientId === clientId && mayRead(account, note))
          .map(interventionRecord),
        sessions: sessionsFor(account).filter(
          ({ machineClientId }) => machineClientId === clientId,
        ),
      };
    }),

    route('POST', '/machines/:clientId/interventions', signedIn, (call, { account }) => {
      // Without an organisation the note is private and needs no right. With one, the caller must
      // be its owner or administrator, and this is settled before anything is stored.
      const organizationId = mayText(call, 'organizationId');
      needSharingRight(world, account, organizationId);
      const intervention = {
        ...fieldsOf(call),
        id: randomUUID(),
        accountId: account.id,
        organizationId,
        machineClientId: call.part('clientId'),
        startedAt: world.clock.now(),
      };
      world.interventions.push(intervention);
      return interventionRecord(intervention);
    }),

    route('PATCH', '/machines/:clientId/interventions/:id', signedIn, (call, { account }) =>
      interventionRecord(Object.assign(findOwn(call, account), fieldsOf(call))),
    ),

    route('DELETE', '/machines/:clientId/interventions/:id', signedIn, (call, { account }) => {
      // Throws when the note is unknown or not the caller's to change, so the list below is
      // replaced only after both checks.
      const intervention = findOwn(call, account);
      world.interventions = world.interventions.filter((other) => other !== intervention);
    }),
  ];
}

/**
 * All fields but the start go out as they are stored, so a field added to `Intervention` reaches
 * the clients too.
 */
function interventionRecord({ startedAt, ...note }: Intervention) {
  return { ...note, startedAt: new Date(startedAt).toISOString() };
}

/**
 * A session that still runs has a null `endedAt`, and `&&` passes that null on for both the end
 * and the duration. One that lasted 90,400 ms is reported as 90 seconds.
 */
function sessionRecord(world: World, session: RemoteSession) {
  const { id, machineClientId, startedAt, endedAt, reason, viewerDeviceId } = session;
  // The device may have been removed since the session, so its name can be null while its ID is
  // still reported.
  const device = viewerDeviceId ? world.machineOf(viewerDeviceId) : null;
  return {
    id,
    machineClientId,
    machineName: world.machineOf(machineClientId)?.name ?? null,
    startedAt: new Date(startedAt).toISOString(),
    endedAt: endedAt && new Date(endedAt).toISOString(),
    durationSeconds: endedAt && Math.round((endedAt - startedAt) / 1000),
    reason,
    viewerEmail: session.viewerEmail,
    viewerEmailSource: null,
    viewerUserId: session.viewerAccountId,
    viewerDevice: viewerDeviceId && {
      id: viewerDeviceId,
      name: device?.name ?? null,
      enrolled: device !== null,
    },
  };
}
