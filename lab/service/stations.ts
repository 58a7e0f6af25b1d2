// Client stations: machines that an account looks after from afar. They enrol with a code and speak
// with a token of their own.
import { randomUUID } from 'node:crypto';
import { anyone, mayText, needText, Refusal, type Route, route } from '../web/Router.ts';
import { HOUR, MINUTE } from './Clock.ts';
import { callersOf } from './identify.ts';
import { endLogins } from './logins.ts';
import { mayManage, newMachine, takeDescription } from './machines.ts';
import { needSharingRight } from './organizations.ts';
import type { Account, Machine, StationCode } from './records.ts';
import { digest, makeCode, makeSecret, sameText } from './secrets.ts';
import type { World } from './World.ts';

const CODE_ALPHABET = '0123456789ABCDEFGHJKMNPQRSTVWXYZ';
const CODE_MS = 30 * MINUTE;
const MOST_CODES = 5;
const MACHINE_TOKEN_MS = HOUR;

/** The token with which a machine speaks for itself. */
export function machineToken(
  world: World,
  { clientId, ownerId, credential }: Machine,
  lifetimeMs = MACHINE_TOKEN_MS,
): string {
  const who = { kind: 'machine', clientId, ownerId } as const;
  return world.tokens.issue(who, ownerId, credential, lifetimeMs);
}

export function stationRoutes(world: World): Route[] {
  const { account: signedIn, user, machine: itself } = callersOf(world);

  return [
    route('POST', '/machines/client-station/codes', signedIn, (call, { account }) => {
      const organizationId = mayText(call, 'organizationId');
      needSharingRight(world, account, organizationId);
      if (codesOf(account).length >= MOST_CODES) {
        const code = 'CLIENT_STATION_TOO_MANY_ACTIVE_CODES';
        throw new Refusal(409, 'Use or revoke the other codes first.', { code });
      }
      const made = {
        id: randomUUID(),
        code: makeCode(16, CODE_ALPHABET),
        label: mayText(call, 'label', 100),
        accountId: account.id,
        organizationId,
        expiresAt: world.clock.now() + CODE_MS,
      };
      world.stationCodes.push(made);
      const code = made.code.replace(/(.{4})(?!$)/g, '$1-');
      return { ...summaryOf(made), code };
    }),

    route('GET', '/machines/client-station/codes', signedIn, (_, { account }) =>
      codesOf(account).map(summaryOf),
    ),

    route('DELETE', '/machines/client-station/codes/:id', signedIn, (call, { account }) => {
      const code = codesOf(account).find(({ id }) => id === call.part('id'));
      if (!code) throw new Refusal(404, 'There is no such code.');
      world.stationCodes = world.stationCodes.filter((other) => other !== code);
    }),

    route('POST', '/machines/client-station/enroll', anyone, (call) => {
      const typed = needText(call, 'code');
      const clientId = needText(call, 'clientId');
      if (!/^[0-9A-HJKMNP-TV-Z]{16}$/.test(typed) || !/^\d{9}$/.test(clientId)) {
        throw new Refusal(400, 'A code has 16 characters, a client ID nine digits.');
      }
      const attempt = `enrolment ${clientId}`;
      if (world.attempts.lockedMinutes(attempt) > 0) throw new Refusal(429, 'Too many attempts.');
      world.attempts.take(attempt);
      const code = world.stationCodes.find((candidate) => sameText(candidate.code, typed));
      if (!code) throw new Refusal(404, 'The code is wrong, was used or has expired.');
      const known = world.machineOf(clientId);
      if (known && (known.ownerId !== code.accountId || known.stationSecretHash)) {
        throw new Refusal(409, 'This device is registered already.');
      }
      world.attempts.clear(attempt);
      world.stationCodes = world.stationCodes.filter((other) => other !== code);

      const machineSecret = makeSecret();
      const machine = known ?? newMachine({ clientId, ownerId: code.accountId });
      takeDescription(call, machine);
      machine.name = code.label ?? machine.name;
      machine.hostname = mayText(call, 'hostname');
      machine.organizationId = code.organizationId;
      machine.lastSeenAt = world.clock.now();
      machine.credential = randomUUID();
      machine.stationSecretHash = digest(machineSecret);
      if (!known) world.machines.push(machine);
      const token = machineToken(world, machine);
      return { machineId: machine.id, clientId, machineToken: token, machineSecret };
    }),

    route('POST', '/machines/prelogin/token', anyone, (call) => {
      const machine = world.machineOf(needText(call, 'machineClientId'));
      const hash = digest(needText(call, 'machineSecret'));
      if (!machine?.stationSecretHash || !sameText(machine.stationSecretHash, hash)) {
        throw new Refusal(401, 'This device is no client station.');
      }
      return { machineToken: machineToken(world, machine) };
    }),

    route('POST', '/machines/host/register', itself, (call, machine) => {
      takeDescription(call, machine);
      machine.lastSeenAt = world.clock.now();
      return { clientStation: machine.stationSecretHash !== null };
    }),

    route('DELETE', '/machines/:id/client-station', user, (call, { account }) => {
      const machine = world.machines.find(({ id }) => id === call.part('id'));
      if (!machine?.stationSecretHash || !mayManage(world, account, machine)) {
        throw new Refusal(404, 'There is no such client station.');
      }
      machine.stationSecretHash = null;
      machine.credential = randomUUID();
      endLogins(world, ({ stationClientId }) => stationClientId === machine.clientId);
    }),
  ];

  function codesOf(account: Account) {
    return world.stationCodes.filter(({ accountId }) => accountId === account.id);
  }

  function summaryOf({ id, label, expiresAt }: StationCode) {
    return { id, label, expiresAt: new Date(expiresAt).toISOString() };
  }
}
