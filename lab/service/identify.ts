// Whom a bearer token names, and which callers a route asks for.
import type { Identify } from '../identity.ts';
import { type Call, Refusal } from '../web/Router.ts';
import type { Account, Login, Machine } from './records.ts';
import { digest } from './secrets.ts';
import type { Claims } from './Tokens.ts';
import type { World } from './World.ts';

/** Whether what the token was given for still stands. */
function stands(world: World, { who, ref }: Claims): boolean {
  world.tidy();
  switch (who.kind) {
    case 'account':
    case 'technician':
      return world.logins.some((login) => login.id === ref);
    case 'machine':
      return world.machineOf(who.clientId)?.credential === ref;
    case 'guestHost':
    case 'guest':
      return world.guestSessions.some((guest) => guest.id === ref);
    case 'unattended':
      return digest(world.machineOf(who.clientId)?.unattendedHash ?? '') === ref;
  }
}

export function identifyIn(world: World): Identify {
  return (token) => {
    const claims = world.tokens.read(token);
    return claims && stands(world, claims) ? claims.who : null;
  };
}

type User = { account: Account; login: Login };

const refuse = () => new Refusal(401, 'The token is missing, wrong or no longer valid.');

export function callersOf(world: World) {
  const claimsOf = ({ token }: Call): Claims => {
    const claims = world.tokens.read(token);
    if (!claims || !stands(world, claims)) throw refuse();
    return claims;
  };

  const userOf = ({ sub, ref }: Claims): User => {
    const account = world.accounts.find(({ id }) => id === sub);
    const login = world.logins.find(({ id }) => id === ref);
    if (!account || !login) throw refuse();
    login.lastUsedAt = world.clock.now();
    return { account, login };
  };

  return {
    /** Somebody signed in to their account on a device of their own. */
    account(call: Call): User {
      const claims = claimsOf(call);
      if (claims.who.kind !== 'account') throw refuse();
      return userOf(claims);
    },

    /** The same, or a technician for a while on a client station. */
    user(call: Call): User {
      const claims = claimsOf(call);
      if (claims.who.kind !== 'account' && claims.who.kind !== 'technician') throw refuse();
      return userOf(claims);
    },

    machine(call: Call): Machine {
      const { who } = claimsOf(call);
      const machine = who.kind === 'machine' ? world.machineOf(who.clientId) : null;
      if (!machine) throw refuse();
      return machine;
    },

    /** Whoever takes part in sessions: users, machines, guests who share their phone. */
    participant(call: Call): string {
      const { who, sub } = claimsOf(call);
      if (who.kind === 'guest' || who.kind === 'unattended') throw refuse();
      return sub;
    },

    guestHost(call: Call): string {
      const { who, ref } = claimsOf(call);
      if (who.kind !== 'guestHost') throw refuse();
      return ref;
    },
  };
}
