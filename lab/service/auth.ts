// The ways into an account: password, e-mailed link, second factor, sign-up.
import { randomUUID } from 'node:crypto';
import type { JsonObject } from '../../src/common/json.ts';
import { anyone, type Call, mayText, needText, Refusal, type Route, route } from '../web/Router.ts';
import { sendVerification } from './account.ts';
import { MINUTE } from './Clock.ts';
import { openLogin } from './logins.ts';
import { isAddress } from './Mailbox.ts';
import { stepOfCode } from './oneTimeCodes.ts';
import type { Account, SecondFactor } from './records.ts';
import { digest, hashPassword, isPassword, isStrongPassword } from './secrets.ts';
import type { World } from './World.ts';

/**
 * The mails below promise 15 minutes in their text, so a change here must be made there too.
 */
const LINK_MS = 15 * MINUTE;
const CHALLENGE_MS = 5 * MINUTE;

/** The account whose password this is. Locks the address after too many wrong ones, whether or not
 * it has an account. */
export async function checkPassword(
  world: World,
  email: string,
  password: string,
): Promise<Account> {
  // `accountOf` tidies the address itself, but the attempts are counted under `email` exactly as
  // given. Callers must trim it and put it in lower case first, or each spelling would get a count
  // of its own.
  const account = world.accountOf(email);
  const left = takeAttempt(world, `sign-in ${email}`);
  // The password check also runs when there is no account, with null for the hash, and both cases
  // end in the same refusal. The answer thus doesn't tell which of the two was wrong.
  if (!(await isPassword(password, account?.passwordHash ?? null)) || !account) {
    throw new Refusal(401, 'Wrong e-mail or password.', { attemptsRemaining: left });
  }
  world.attempts.clear(`sign-in ${email}`);
  return account;
}

/** Gives how many attempts are left after this one; `more` goes with the refusal when none was. */
export function takeAttempt(world: World, what: string, more: JsonObject = {}): number {
  // A locked name is refused before `take`, so calls during the lock aren't counted. If 12 minutes
  // are left, the refusal carries `retryAfterMinutes: 12`.
  const retryAfterMinutes = world.attempts.lockedMinutes(what);
  if (retryAfterMinutes > 0) {
    throw new Refusal(403, 'Locked after too many attempts.', { retryAfterMinutes, ...more });
  }
  return world.attempts.take(what);
}

/** Takes a code of the authenticator app, or one of the recovery codes; each works once. */
export function takeSecondFactor(factor: SecondFactor, code: string, now: number): boolean {
  const step = stepOfCode(factor, code, now);
  if (step !== null) {
    // Remembers the time step of the accepted code in the factor, which `stepOfCode` is given on
    // the next call.
    factor.lastStep = step;
    return true;
  }
  // Recovery codes are stored as hashes of their upper-case form, so "ab12" finds the same entry
  // as "AB12". The hash found is cut out of the account's own list, which is what makes the code
  // work only once.
  const at = factor.recoveryHashes.indexOf(digest(code.toUpperCase()));
  if (at >= 0) factor.recoveryHashes.splice(at, 1);
  return at >= 0;
}

export function authRoutes(world: World): Route[] {
  /** Lets an account in, or asks for its second factor first. */
  const admit = (call: Call, account: Account) => {
    const factor = account.secondFactor;
    if (!factor) return openLogin(world, account, call);
    const methods = factor.recoveryHashes.length > 0 ? ['totp', 'recovery'] : ['totp'];
    const challengeToken = world.tickets.issue('second-factor', account, CHALLENGE_MS);
    return { requires2fa: true, challengeToken, methods };
  };

  return [
    route('POST', '/auth/login', anyone, async (call) => {
      const email = needText(call, 'email').trim().toLowerCase();
      return admit(call, await checkPassword(world, email, needText(call, 'password')));
    }),

    route('POST', '/auth/2fa/verify', anyone, (call) => {
      const challenge = needText(call, 'challengeToken');
      const code = needText(call, 'code').trim();
      // Only looks at the ticket, because a wrong code must leave it valid for another try. It is
      // used up further down, once a code was right.
      const ticket = world.tickets.look(challenge, 'second-factor');
      const account = world.accounts.find(({ id }) => id === ticket?.accountId);
      // Covers an unknown or expired challenge as well as an account that has lost its second
      // factor in the meantime.
      if (!account?.secondFactor) throw new Refusal(401, 'Please sign in again.');
      // Counted per account and not per challenge, so signing in again for a fresh challenge
      // doesn't reset the count.
      const attemptsRemaining = takeAttempt(world, `second factor ${account.id}`);
      if (!takeSecondFactor(account.secondFactor, code, world.clock.now())) {
        throw new Refusal(401, 'Wrong code.', { attemptsRemaining });
      }
      world.attempts.clear(`second factor ${account.id}`);
      world.tickets.use(challenge, 'second-factor');
      return openLogin(world, account, call);
    }),

    // The answer is the same for an address without an account: it must not tell who has one.
    route('POST', '/auth/magic-link', anyone, (call) => {
      const account = world.accountOf(needText(call, 'email'));
      if (!account) return;
      const token = world.tickets.issue('sign-in', account, LINK_MS);
      world.mail.send({
        to: account.email,
        subject: 'Your sign-in link',
        text: 'This link signs you in to Tresolva. It works once, within 15 minutes.',
        link: `${world.url}/magic-link/app?token=${token}`,
        action: 'Sign in',
      });
    }),

    route('POST', '/auth/magic-link/verify', anyone, (call) => {
      // The ticket is used up at once, so the same link fails the second time, even if the second
      // factor is never given.
      const ticket = world.tickets.use(needText(call, 'token'), 'sign-in');
      const account = world.accounts.find(({ id }) => id === ticket?.accountId);
      if (!account) throw new Refusal(401, 'The link was used or has expired.');
      // The link went to the account's address, so whoever holds it has read that mailbox. This
      // counts even when `admit` still asks for a second factor.
      account.emailVerified = true;
      return admit(call, account);
    }),

    route('POST', '/auth/register', anyone, async (call) => {
      const email = needText(call, 'email').trim().toLowerCase();
      const password = needText(call, 'password');
      if (!isAddress(email)) {
        throw new Refusal(400, 'This is no e-mail address.', { code: 'INVALID_EMAIL' });
      }
      if (!isStrongPassword(password)) {
        throw new Refusal(400, 'The password is too weak.', { code: 'WEAK_PASSWORD' });
      }
      const passwordHash = await hashPassword(password);
      // Looked up only after the hash is ready. From here to the `push` nothing is awaited, so two
      // sign-ups for one address at the same moment can't both find it free.
      if (world.accountOf(email)) throw new Refusal(409, 'This address has an account already.');
      const account = newAccount({ email, passwordHash, firstName: mayText(call, 'firstName') });
      world.accounts.push(account);
      sendVerification(world, account, email);
      // The new account is let in right away, with `emailVerified` still false until the address
      // is confirmed.
      return openLogin(world, account, call);
    }),

    route('POST', '/auth/password-reset', anyone, (call) => {
      // Returns nothing whether or not there is an account, so both cases look alike to the
      // caller. The old password stays valid: this route only sends the link.
      const account = world.accountOf(needText(call, 'email'));
      if (!account) return;
      const token = world.tickets.issue('reset-password', account, LINK_MS);
      world.mail.send({
        to: account.email,
        subject: 'Choose a new password',
        text: 'This link lets you choose a new password. It works once, within 15 minutes.',
        link: `${world.url}/reset-password?token=${token}`,
        action: 'Choose a password',
      });
    }),
  ];
}

/**
 * `given` is spread last, so its fields replace the defaults. That includes a field given as
 * `undefined`, so leave a field out to get its default.
 */
export function newAccount(given: Pick<Account, 'email'> & Partial<Account>): Account {
  return {
    id: randomUUID(),
    emailVerified: false,
    firstName: null,
    passwordHash: null,
    secondFactor: null,
    offeredSecret: null,
    deleteAfter: null,
    watermarkRequired: false,
    ...given,
  };
}
