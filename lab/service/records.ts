// What the service remembers. Times are milliseconds since the epoch; secrets are kept as digests.

export type Account = {
  id: string;
  email: string;
  emailVerified: boolean;
  firstName: string | null;
  /** Null for an account that signs in by e-mailed links alone. */
  passwordHash: string | null;
  secondFactor: SecondFactor | null;
  /** The secret of a second factor that has not yet proved to work. */
  offeredSecret: string | null;
  deleteAfter: number | null;
  watermarkRequired: boolean;
};

export type SecondFactor = {
  secret: string;
  /** The time step of the last code taken: each code opens one door. */
  lastStep: number;
  recoveryHashes: string[];
};

/** One device on which an account is signed in. */
export type Login = {
  id: string;
  accountId: string;
  deviceLabel: string | null;
  createdAt: number;
  lastUsedAt: number;
  expiresAt: number;
  /** The client station that let a technician in for a while. */
  stationClientId: string | null;
  /** Null where the time can't be prolonged. */
  refreshHash: string | null;
};

export type Machine = {
  id: string;
  clientId: string;
  ownerId: string;
  /** The organisation whose members reach it too. */
  organizationId: string | null;
  name: string | null;
  hostname: string | null;
  platform: string;
  deviceType: 'desktop' | 'tablet' | 'phone' | null;
  isOnline: boolean;
  lastSeenAt: number | null;
  /** The network hardware address, by which a sleeping computer is woken. */
  macAddress: string | null;
  unattendedHash: string | null;
  /** Names the tokens that speak for the machine; a new one makes the old tokens worthless. */
  credential: string;
  /** Set while it is a client station: what it renews its token with. */
  stationSecretHash: string | null;
};

export type StationCode = {
  id: string;
  code: string;
  label: string | null;
  accountId: string;
  organizationId: string | null;
  expiresAt: number;
};

/** A phone without an account that shares itself for one support run. */
export type GuestSession = {
  id: string;
  clientId: string;
  code: string;
  wrongCodes: number;
  expiresAt: number;
};

export type Role = 'owner' | 'admin' | 'viewer';

export type Organization = {
  id: string;
  name: string;
  members: { accountId: string; role: Role }[];
  requiresSecondFactor: boolean;
  branding: { logo: string | null; colorPrimary: string | null; colorSecondary: string | null };
  provider: AiProvider | null;
};

/** The outside AI service that an organisation's assistant uses. */
type AiProvider = {
  apiKey: string;
  baseUrl: string | null;
  model: string | null;
  dialect: string | null;
};

export type Contact = {
  id: string;
  ownerId: string;
  organizationId: string | null;
  name: string;
  machineId: string;
  email: string | null;
  phone: string | null;
  /** The accounts that marked it as a favourite. */
  favoriteOf: string[];
};

export type Intervention = {
  id: string;
  accountId: string;
  organizationId: string | null;
  machineClientId: string;
  title: string;
  notes: string | null;
  category: string;
  durationSeconds: number | null;
  startedAt: number;
};

export type RemoteSession = {
  id: string;
  machineClientId: string;
  viewerAccountId: string | null;
  viewerEmail: string | null;
  /** The client ID of the device that viewed. */
  viewerDeviceId: string | null;
  startedAt: number;
  endedAt: number | null;
  reason: string | null;
};

export type PushDevice = {
  id: string;
  accountId: string;
  loginId: string;
  token: string;
  machineClientId: string | null;
};

export type Release = { variant: string; latest: string; minimum: string };

/** What a technician's app reported of something it did to a remote computer. */
export type AuditReport = {
  kind: 'script' | 'startup' | 'install';
  accountId: string;
  at: number;
  said: Record<string, unknown>;
};
