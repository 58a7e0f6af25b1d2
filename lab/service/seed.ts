// What the service knows when the lab starts: enough to try everything at once.
import { randomUUID } from 'node:crypto';
import { newAccount } from './auth.ts';
import { DAY, HOUR, MINUTE } from './Clock.ts';
import { newMachine } from './machines.ts';
import { makeTotpSecret } from './oneTimeCodes.ts';
import type { Account } from './records.ts';
import { hashPassword } from './secrets.ts';
import type { World } from './World.ts';

export const PASSWORD = 'Lighthouse-42';
export const TECHNICIAN = 'technician@tresolva.example';
export const TWO_STEP = 'two-step@tresolva.example';

/** The lab's own computer, which can really be seen and controlled. */
export const COMPUTER_ID = '100200300';

/** The organisation of both technicians. */
export const CLINIC_ID = '5c1d0e0b-7f0e-4c53-9a55-1f2b8e6d4a10';

/** One that somebody controls. */
const FRONT_DESK_ID = '320000001';

/** A computer of somebody else, who gave its password away. */
export const NEIGHBOUR = {
  email: 'neighbour@tresolva.example',
  clientId: '400500600',
  password: 'Apple-Tree-7',
};

// Hashing is slow on purpose, and a process may start many labs.
let hashes: Promise<[string, string]> | undefined;

export async function seed(world: World): Promise<void> {
  const now = world.clock.now();
  hashes ??= Promise.all([hashPassword(PASSWORD), hashPassword(NEIGHBOUR.password)]);
  const [password, neighbourPassword] = await hashes;

  const technician = newAccount({
    email: TECHNICIAN,
    firstName: 'Robin',
    emailVerified: true,
    passwordHash: password,
  });
  const twoStep = newAccount({
    email: TWO_STEP,
    firstName: 'Sam',
    emailVerified: true,
    passwordHash: password,
    secondFactor: { secret: makeTotpSecret(), lastStep: 0, recoveryHashes: [] },
  });
  const neighbour = newAccount({ email: NEIGHBOUR.email, emailVerified: true });
  world.accounts = [technician, twoStep, neighbour];

  const organizationId = CLINIC_ID;
  world.organizations = [
    {
      id: organizationId,
      name: 'Northwind Clinic',
      members: [
        { accountId: technician.id, role: 'owner' },
        { accountId: twoStep.id, role: 'viewer' },
      ],
      requiresSecondFactor: false,
      branding: { logo: null, colorPrimary: '#0f766e', colorSecondary: '#134e4a' },
      provider: null,
    },
  ];

  const ownerId = technician.id;
  world.machines = [
    newMachine({ ownerId, clientId: COMPUTER_ID, name: 'Lab computer', deviceType: 'desktop' }),
    newMachine({
      ownerId,
      clientId: '210000010',
      name: 'PC 10',
      deviceType: 'desktop',
      isOnline: true,
      lastSeenAt: now,
      macAddress: '02:00:00:00:00:10',
    }),
    newMachine({
      ownerId,
      clientId: '210000002',
      name: 'PC 2',
      deviceType: 'desktop',
      isOnline: true,
      lastSeenAt: now,
      macAddress: '02:00:00:00:00:02',
    }),
    newMachine({
      ownerId,
      organizationId,
      clientId: FRONT_DESK_ID,
      name: 'Front desk',
      hostname: 'FRONTDESK',
      deviceType: 'desktop',
      isOnline: true,
      lastSeenAt: now,
    }),
    newMachine({
      ownerId,
      clientId: '210000007',
      hostname: 'WORKSHOP-7',
      deviceType: 'desktop',
      lastSeenAt: now - 3 * HOUR,
      macAddress: '02:00:00:00:00:07',
    }),
    newMachine({
      ownerId,
      clientId: '530000001',
      name: 'Alex’s phone',
      platform: 'android',
      deviceType: 'phone',
      lastSeenAt: now - 2 * DAY,
    }),
    newMachine({
      ownerId: neighbour.id,
      clientId: NEIGHBOUR.clientId,
      name: 'Kitchen computer',
      deviceType: 'desktop',
      isOnline: true,
      lastSeenAt: now,
      unattendedHash: neighbourPassword,
    }),
  ];
  const viewed = (machineClientId: string, viewer: Account, hoursAgo: number, minutes: number) => ({
    id: randomUUID(),
    machineClientId,
    viewerAccountId: viewer.id,
    viewerEmail: viewer.email,
    viewerDeviceId: null,
    startedAt: now - hoursAgo * HOUR,
    endedAt: now - hoursAgo * HOUR + minutes * MINUTE,
    reason: 'client',
  });
  world.remoteSessions = [
    { ...viewed(FRONT_DESK_ID, twoStep, 0.2, 0), endedAt: null, reason: null },
    viewed('210000002', technician, 5, 24),
    { ...viewed(FRONT_DESK_ID, technician, 26, 7), reason: 'viewer_disconnect' },
    { ...viewed('210000007', technician, 50, 95), reason: 'host_offline' },
  ];
  world.interventions = [
    {
      id: randomUUID(),
      accountId: ownerId,
      organizationId,
      machineClientId: FRONT_DESK_ID,
      title: 'New printer',
      notes: 'Set up on both accounts. The old one can go.',
      category: 'install',
      durationSeconds: 1800,
      startedAt: now - 3 * DAY,
    },
  ];
  world.contacts = [
    {
      id: randomUUID(),
      ownerId,
      organizationId: null,
      name: 'Alex Moreau',
      machineId: '530000001',
      email: 'alex@tresolva.example',
      phone: null,
      favoriteOf: [ownerId],
    },
    {
      id: randomUUID(),
      ownerId,
      organizationId,
      name: 'Front desk',
      machineId: FRONT_DESK_ID,
      email: null,
      phone: '+1 555 010 0100',
      favoriteOf: [],
    },
  ];
  world.pushDevices = [
    {
      id: 'alex',
      accountId: ownerId,
      loginId: 'alex',
      token: 'lab-push-alex',
      machineClientId: '530000001',
    },
  ];

  world.releases = [
    { variant: 'main', latest: '1.0.0', minimum: '1.0.0' },
    { variant: 'quicksupport', latest: '1.0.0', minimum: '1.0.0' },
  ];

  world.mail.send({
    to: TECHNICIAN,
    subject: 'Could you look at my computer?',
    text: `Its ID is ${NEIGHBOUR.clientId} and its password for unattended access ${NEIGHBOUR.password}. Thank you! – your neighbour`,
  });
}
