// The machines of an account, and of the organisations that it belongs to.
import { randomUUID } from 'node:crypto';
import { type Call, mayText, needText, Refusal, type Route, route } from '../web/Router.ts';
import { HOUR, SECOND } from './Clock.ts';
import { callersOf } from './identify.ts';
import { endLogins } from './logins.ts';
import type { Account, Machine, Role } from './records.ts';
import { digest, isPassword } from './secrets.ts';
import type { World } from './World.ts';

/**
 * Lists, registers, wakes, notifies and removes machines, and checks the password for unattended
 * access. Two questions run through it: `mayReach` asks whether an account may see and use a
 * machine, `mayManage` whether it may remove it, and both rest on `roleIn`. Routes that name a
 * machine by `id` fetch it through `find`, which takes one of these as its condition. Registering
 * and the password check go by the nine-digit `clientId` instead and have rules of their own.
 * Other files use the helpers at the top as well.
 */
const WAKING_MS = 4 * SECOND;
const UNATTENDED_TOKEN_MS = 12 * HOUR;

/**
 * Null covers three cases alike: no organisation given, an unknown one, and an account that is not
 * a member.
 */
export function roleIn(world: World, account: Account, organizationId: string | null): Role | null {
  const organization = world.organizations.find(({ id }) => id === organizationId);
  return organization?.members.find(({ accountId }) => accountId === account.id)?.role ?? null;
}

/**
 * Any role will do here, so a plain member can wake or notify a machine of the organisation.
 */
export function mayReach(world: World, account: Account, machine: Machine): boolean {
  return machine.ownerId === account.id || roleIn(world, account, machine.organizationId) !== null;
}

/**
 * Stricter than `mayReach`: a plain member who can wake a machine still cannot delete it.
 */
export function mayManage(world: World, account: Account, machine: Machine): boolean {
  const role = roleIn(world, account, machine.organizationId);
  return machine.ownerId === account.id || role === 'owner' || role === 'admin';
}

/**
 * `given` is spread last, so what the caller passes wins over the defaults. The credential is the
 * reference that `identify.ts` compares in machine tokens, so replacing it ends those given out
 * before.
 */
export function newMachine(
  given: Pick<Machine, 'clientId' | 'ownerId'> & Partial<Machine>,
): Machine {
  return {
    id: randomUUID(),
    organizationId: null,
    name: null,
    hostname: null,
    platform: 'windows',
    deviceType: null,
    isOnline: false,
    lastSeenAt: null,
    macAddress: null,
    unattendedHash: null,
    credential: randomUUID(),
    stationSecretHash: null,
    ...given,
  };
}

/** Notes that a machine came or went. */
export function setOnline(world: World, machine: Machine, isOnline: boolean): void {
  machine.isOnline = isOnline;
  // Set on leaving too, so for a machine that is off this is when it went.
  machine.lastSeenAt = world.clock.now();
}

/**
 * The fields are picked by name, which keeps the credential, the hashes and the owner out of the
 * answer. Of the station's secret only its existence is told.
 */
function toRecord(world: World, machine: Machine) {
  const { id, clientId, name, hostname, platform, deviceType, isOnline, lastSeenAt } = machine;
  return {
    id,
    clientId,
    name,
    hostname,
    platform,
    deviceType,
    isOnline,
    lastSeenAt: lastSeenAt && new Date(lastSeenAt).toISOString(),
    beingControlled:
      world.signalling.isControlled(clientId) ||
      world.remoteSessions.some(
        (session) => session.machineClientId === clientId && session.endedAt === null,
      ),
    clientStation: machine.stationSecretHash !== null,
  };
}

/** What a phone tells of itself when it registers. */
export function takeDescription(call: Call, machine: Machine): void {
  // What the call leaves out keeps its former value, and a device type other than these two is
  // ignored without an error.
  const deviceType = call.body.deviceType;
  machine.platform = mayText(call, 'platform') ?? machine.platform;
  machine.name = mayText(call, 'name') ?? machine.name;
  if (deviceType === 'phone' || deviceType === 'tablet') machine.deviceType = deviceType;
}

export function machineRoutes(world: World): Route[] {
  const { account: signedIn, user } = callersOf(world);

  // A machine that is not allowed answers like one that doesn't exist, so the caller cannot tell
  // them apart.
  const find = (call: Call, isAllowed: (machine: Machine) => boolean): Machine => {
    const machine = world.machines.find(({ id }) => id === call.part('id'));
    if (machine && isAllowed(machine)) return machine;
    throw new Refusal(404, 'There is no such machine.');
  };

  return [
    route('GET', '/machines', user, (_, { account }) => ({
      data: world.machines
        .filter((machine) => mayReach(world, account, machine))
        .map((machine) => toRecord(world, machine)),
    })),

    route('POST', '/machines/register', signedIn, (call, { account }) => {
      const clientId = needText(call, 'clientId');
      if (!/^\d{9}$/.test(clientId)) throw new Refusal(400, 'A client ID has nine digits.');
      const known = world.machineOf(clientId);
      // Checked before anything is written, so a refused call leaves the other account's machine
      // untouched.
      if (known && known.ownerId !== account.id) {
        throw new Refusal(409, 'This device is registered to another account.');
      }
      // Registering again updates the same record and keeps its `id` and credential; only a new
      // machine is added to the list below.
      const machine = known ?? newMachine({ clientId, ownerId: account.id });
      takeDescription(call, machine);
      machine.lastSeenAt = world.clock.now();
      if (!known) world.machines.push(machine);
      return toRecord(world, machine);
    }),

    route('DELETE', '/machines/:id', user, (call, { account }) => {
      const { id, clientId } = find(call, (machine) => mayManage(world, account, machine));
      world.machines = world.machines.filter((machine) => machine.id !== id);
      // Logins that were opened on this client station end with it; the account's other logins
      // stay.
      endLogins(world, ({ stationClientId }) => stationClientId === clientId);
    }),

    // Another machine of the same network sends the packet that wakes the sleeping one.
    route('POST', '/machines/:id/wake', user, (call, { account }) => {
      const machine = find(call, (candidate) => mayReach(world, account, candidate));
      if (!machine.macAddress) throw new Refusal(400, 'Its network address is not known yet.');
      // The lab takes machines with the same owner for neighbours. The sleeping machine itself
      // doesn't count.
      const isNeighbour = ({ id, ownerId, isOnline }: Machine) =>
        isOnline && ownerId === machine.ownerId && id !== machine.id;
      if (!world.machines.some(isNeighbour)) throw new Refusal(409, 'No machine near it is on.');
      // The answer goes out at once and the machine comes online four seconds later. `unref` keeps
      // a waiting timer from holding the process open.
      setTimeout(() => setOnline(world, machine, true), WAKING_MS).unref();
      return { sent: true };
    }),

    route('POST', '/machines/:id/notify', user, (call, { account }) => {
      const machine = find(call, (candidate) => mayReach(world, account, candidate));
      // Any account may say that a device is this machine; only its owner's word counts.
      const devices = world.pushDevices.filter(
        ({ machineClientId, accountId }) =>
          machineClientId === machine.clientId && accountId === machine.ownerId,
      );
      if (devices.length === 0) throw new Refusal(409, 'It takes no notifications.');
      for (const { token } of devices) {
        world.pushes.push({ token, data: { kind: 'connection_request' } });
      }
      return { sent: true };
    }),

    // Anybody signed in may try; whoever has no claim on the machine is asked first, and its owner
    // hears of it.
    route(
      'POST',
      '/machines/client/:clientId/unattended/verify',
      user,
      async (call, { account }) => {
        const clientId = call.part('clientId');
        // Counted for each machine and not for each account, so attempts from several accounts add
        // up.
        const attempt = `unattended ${clientId}`;
        if (world.attempts.lockedMinutes(attempt) > 0) throw new Refusal(429, 'Too many attempts.');
        // Taken before the password is awaited, so calls that arrive during the check already see
        // this attempt.
        world.attempts.take(attempt);
        const machine = world.machineOf(clientId);
        const hash = machine?.unattendedHash ?? null;
        // An unknown machine, one without a password and a wrong password all end in the same 401.
        if (!(await isPassword(needText(call, 'password'), hash)) || !machine || !hash) {
          throw new Refusal(401, 'Wrong password.');
        }
        // The right password clears the count even if the 409 below follows, so the repeated call
        // with `acknowledged` doesn't start with an attempt against it.
        world.attempts.clear(attempt);
        // A stranger needs two calls: the first gets the 409 with its code, the second brings
        // `acknowledged: true`. The owner is told only at the second. Whoever can reach the
        // machine skips both.
        if (!mayReach(world, account, machine)) {
          if (call.body.acknowledged !== true) {
            const code = 'THIRD_PARTY_CONFIRMATION_REQUIRED';
            throw new Refusal(409, 'This machine belongs to another account.', { code });
          }
          tellOwner(machine, account);
        }
        const who = { kind: 'unattended', clientId, accountId: account.id } as const;
        // The reference is a digest of the password's hash, which `identify.ts` compares with the
        // current one. A changed password therefore ends the token before its twelve hours are
        // over.
        return {
          unattendedToken: world.tokens.issue(who, account.id, digest(hash), UNATTENDED_TOKEN_MS),
        };
      },
    ),
  ];

  // Stands after the `return` but is hoisted, so the route above can call it. If the owner's
  // account is gone, no mail is sent and the visitor still gets in.
  function tellOwner(machine: Machine, visitor: Account): void {
    const owner = world.accounts.find(({ id }) => id === machine.ownerId);
    if (!owner) return;
    world.mail.send({
      to: owner.email,
      subject: 'Somebody used the password of your computer',
      text: `${visitor.email} gave the right password of “${machine.name ?? machine.clientId}” and may connect to it now. If you don't know them, change that password.`,
    });
  }
}
