// What a signed-in person does to their account: address, password, deletion.
import { type Call, needText, Refusal, type Route, route } from '../web/Router.ts';
import { DAY, MINUTE } from './Clock.ts';
import { callersOf } from './identify.ts';
import { endLogins } from './logins.ts';
import type { Account } from './records.ts';
import { hashPassword, isPassword, isStrongPassword } from './secrets.ts';
import type { World } from './World.ts';

const DELETION_DELAY_MS = 7 * DAY;
/** What an account without a password types instead of one. */
const DELETION_KEYWORD = 'SUPPRIMER';

/** Twice the usual, since the app repeats a refused call with a new token. */
const PASSWORD_ATTEMPTS = 10;

/** Sends the link that proves that an address is the account's own. */
export function sendVerification(world: World, { id }: Account, email: string): void {
  // The ticket holds the address as well as the account's ID, because `email` can be a new one
  // that differs from the account's current address. Its life of one DAY must agree with the mail
  // text below, which promises a day.
  const token = world.tickets.issue('verify-email', { id, email }, DAY);
  world.mail.send({
    to: email,
    subject: 'Is this your address?',
    text: 'This link confirms the e-mail address of your Tresolva account. It works for a day.',
    link: `${world.url}/verify-email?token=${token}`,
    action: 'Confirm',
  });
}

/**
 * Each route runs behind `signedIn`, which hands it the account and login of the caller. The
 * helpers below refuse by throwing, so whatever follows them in a route runs only once they have
 * passed.
 */
export function accountRoutes(world: World): Route[] {
  const { account: signedIn } = callersOf(world);

  /** Asks for the password again before something that can't be taken back. */
  const confirm = async (account: Account, password: string) => {
    // The count is kept per account, so password change, address change and deletion all draw on
    // the same attempts.
    const attempt = `password ${account.id}`;
    if (world.attempts.lockedMinutes(attempt) > 0) throw new Refusal(429, 'Too many attempts.');
    // The attempt is counted before the password is checked. That check is awaited, so calls that
    // arrive meanwhile already find this one counted.
    world.attempts.take(attempt, PASSWORD_ATTEMPTS, MINUTE);
    if (!(await isPassword(password, account.passwordHash))) {
      throw new Refusal(401, 'Wrong password.');
    }
    // A right password wipes the count, so earlier typing errors don't add up with later ones.
    world.attempts.clear(attempt);
  };

  // Runs before `confirm`, so an account without a password gets a refusal that says so, and no
  // attempt is counted for it.
  const needPassword = (account: Account) => {
    if (account.passwordHash) return;
    throw new Refusal(400, 'This account has no password.', { code: 'NO_PASSWORD_SET' });
  };

  // Both texts are read before `confirm` counts an attempt, so a call that lacks one costs
  // nothing. The hash is replaced last: any refusal on the way leaves the old password in force.
  const changePassword = async (call: Call, account: Account) => {
    const password = needText(call, 'newPassword');
    needPassword(account);
    await confirm(account, needText(call, 'currentPassword'));
    if (!isStrongPassword(password)) {
      throw new Refusal(400, 'The password is too weak.', { code: 'WEAK_PASSWORD' });
    }
    // Only a hash is stored, so the new password is tried against it as if somebody were signing
    // in with it.
    if (await isPassword(password, account.passwordHash)) {
      throw new Refusal(400, 'This is the password already.', { code: 'SAME_PASSWORD' });
    }
    account.passwordHash = await hashPassword(password);
  };

  return [
    route('GET', '/auth/me', signedIn, (_, { account }) => ({
      id: account.id,
      email: account.email,
      emailVerified: account.emailVerified,
      hasPassword: account.passwordHash !== null,
      watermarkRequired: account.watermarkRequired,
      deleteAfter: account.deleteAfter && new Date(account.deleteAfter).toISOString(),
    })),

    route('POST', '/auth/password', signedIn, async (call, { account, login }) => {
      await changePassword(call, account);
      // Only a real `true` keeps the other logins; the text "true" or a missing field ends them. A
      // refused change never gets here, so it signs nobody out.
      if (call.body.keepOtherSessions === true) return;
      // Ends the logins of this account except the one that made the call.
      endLogins(world, ({ id, accountId }) => accountId === account.id && id !== login.id);
    }),

    route('POST', '/auth/email-change', signedIn, async (call, { account }) => {
      const email = needText(call, 'newEmail').trim().toLowerCase();
      needPassword(account);
      await confirm(account, needText(call, 'currentPassword'));
      if (email === account.email) {
        throw new Refusal(400, 'This is the address already.', { code: 'SAME_EMAIL' });
      }
      // Comes after `confirm`, so here only a caller who gave the password learns that an address
      // is taken.
      if (world.accountOf(email)) throw new Refusal(409, 'This address has an account already.');
      // `account.email` stays as it is here. The new address exists only in the ticket and in the
      // mail that goes to it.
      sendVerification(world, account, email);
    }),

    route('POST', '/auth/verify-email/resend', signedIn, (_, { account }) =>
      sendVerification(world, account, account.email),
    ),

    route('POST', '/users/me/delete-request', signedIn, async (call, { account }) => {
      // An account with a password must give it, and the attempt counts. Any other must send the
      // keyword exactly, in capitals.
      if (account.passwordHash) await confirm(account, needText(call, 'password'));
      else if (call.body.keyword !== DELETION_KEYWORD) throw new Refusal(401, 'Wrong keyword.');
      // One organisation with this account as an owner is enough to refuse, even if that
      // organisation has a second owner.
      const owns = world.organizations.some(({ members }) =>
        members.some(({ accountId, role }) => accountId === account.id && role === 'owner'),
      );
      if (owns) throw new Refusal(409, 'The owner of an organisation cannot leave it behind.');
      // Nothing is deleted yet. `World.tidy` drops the account once this time has come, and its
      // machines and logins with it. A second request overwrites the time, so the seven days start
      // again.
      account.deleteAfter = world.clock.now() + DELETION_DELAY_MS;
      const deleteAfter = new Date(account.deleteAfter).toISOString();
      world.mail.send({
        to: account.email,
        subject: 'Your account will be deleted',
        text: `This happens on ${deleteAfter.slice(0, 10)}. Until then you can cancel it in the settings.`,
      });
      return { deleteAfter };
    }),

    route('POST', '/users/me/delete-cancel', signedIn, (_, { account }) => {
      // `tidy` keeps accounts whose `deleteAfter` is null. Cancelling when no deletion is pending
      // changes nothing.
      account.deleteAfter = null;
    }),
  ];
}
