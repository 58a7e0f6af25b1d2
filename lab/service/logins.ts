// The devices on which an account is signed in: their tokens, their renewal and their end.
import { randomUUID } from 'node:crypto';
import { anyone, type Call, mayText, needText, Refusal, type Route, route } from '../web/Router.ts';
import { DAY } from './Clock.ts';
import { callersOf } from './identify.ts';
import type { Account, Login } from './records.ts';
import { digest, makeSecret, sameText } from './secrets.ts';
import type { World } from './World.ts';

/**
 * Keeps the logins in `world.logins` and gives out two tokens for each: an access token that
 * refers to the login, and a refresh token of which only a digest is stored. `openLogin` adds a
 * login and passes it to `renew`; `/auth/refresh` calls `renew` again on the same login, so its ID
 * stays while its secret changes. The routes that end logins go through `endLogins`, and since
 * `identify.ts` looks for the login on every call, its access tokens fail from then on.
 */
const LOGIN_MS = 30 * DAY;

type TokenPair = { accessToken: string; refreshToken: string };

export function openLogin(world: World, account: Account, call: Call): TokenPair {
  // With a null station, removing a machine never ends this login, for `machines.ts` matches on
  // that ID.
  const device = { deviceLabel: mayText(call, 'deviceName', 128), stationClientId: null };
  return renew(world, account, addLogin(world, account.id, device, LOGIN_MS));
}

/** Notes that an account is signed in on a device, for a time that only `renew` prolongs. */
export function addLogin(
  world: World,
  accountId: string,
  device: Pick<Login, 'deviceLabel' | 'stationClientId'>,
  lifetimeMs: number,
): Login {
  const now = world.clock.now();
  // The null `refreshHash` means that this login cannot be refreshed until `renew` has given it a
  // secret.
  const login: Login = {
    ...device,
    id: randomUUID(),
    accountId,
    createdAt: now,
    lastUsedAt: now,
    expiresAt: now + lifetimeMs,
    refreshHash: null,
  };
  world.logins.push(login);
  return login;
}

/** A new pair of tokens; the refresh token before it is worthless from now on. */
function renew(world: World, { id, email }: Account, login: Login): TokenPair {
  const secret = makeSecret();
  // Overwriting the one stored digest is what ends the previous refresh token. The secret itself
  // leaves only in the answer.
  login.refreshHash = digest(secret);
  login.lastUsedAt = world.clock.now();
  // Counted from now and not from the sign-in: a login renewed on day 20 lasts until day 50.
  login.expiresAt = login.lastUsedAt + LOGIN_MS;
  const who = { kind: 'account', accountId: id, loginId: login.id, email } as const;
  return {
    accessToken: world.tokens.issue(who, id, login.id, world.accessTokenMs),
    refreshToken: `${login.id}.${secret}`,
  };
}

/** Ends the logins that are meant, and lets their devices know. */
export function endLogins(world: World, isMeant: (login: Login) => boolean): void {
  // The IDs are gathered before the list is replaced, because the connections and push devices
  // below are matched against them.
  const ended = world.logins.filter(isMeant).map(({ id }) => id);
  world.logins = world.logins.filter(({ id }) => !ended.includes(id));
  world.signalling.revoke((who) => 'loginId' in who && ended.includes(who.loginId));
  // Runs before the devices are dropped, since their push tokens are needed to reach them.
  for (const { loginId, token } of world.pushDevices) {
    if (ended.includes(loginId)) world.pushes.push({ token, data: { kind: 'auth_check' } });
  }
  world.pushDevices = world.pushDevices.filter(({ loginId }) => !ended.includes(loginId));
}

export function loginRoutes(world: World): Route[] {
  const { account: signedIn } = callersOf(world);

  return [
    route('POST', '/auth/refresh', anyone, (call) => {
      // The first part finds the login, the second proves the right to it. A token without a dot
      // yields an empty secret.
      const [id, secret = ''] = needText(call, 'refreshToken').split('.');
      const login = world.logins.find((candidate) => candidate.id === id);
      const account = world.accounts.find((candidate) => candidate.id === login?.accountId);
      const isGood = login?.refreshHash && sameText(login.refreshHash, digest(secret));
      if (!account || !isGood) throw new Refusal(401, 'The refresh token is used or has ended.');
      return renew(world, account, login);
    }),

    route('POST', '/auth/logout', signedIn, (_, { login }) => {
      endLogins(world, ({ id }) => id === login.id);
    }),

    route('POST', '/auth/logout-all', signedIn, (_, { account }) => {
      endLogins(world, ({ accountId }) => accountId === account.id);
    }),

    route('GET', '/auth/sessions', signedIn, (_, { account, login: current }) =>
      world.logins
        .filter(({ accountId }) => accountId === account.id)
        .map((login) => ({
          id: login.id,
          deviceLabel: login.deviceLabel,
          isCurrent: login.id === current.id,
          createdAt: new Date(login.createdAt).toISOString(),
          lastUsedAt: new Date(login.lastUsedAt).toISOString(),
        })),
    ),

    route('DELETE', '/auth/sessions/:id', signedIn, (call, { account }) => {
      const isMeant = ({ id, accountId }: Login) =>
        id === call.part('id') && accountId === account.id;
      // A login of another account counts as missing. Without this test `endLogins` would match
      // nothing and the call would seem to succeed.
      if (!world.logins.some(isMeant)) throw new Refusal(404, 'There is no such login.');
      endLogins(world, isMeant);
    }),
  ];
}
