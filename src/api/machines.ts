// The machines of the signed-in account.
import { asId, asList, asObject, asText } from '#/common/json';
import { plainName } from '#/common/plainName';
import { ApiError } from './ApiError';
import { apiFetch } from './apiClient';

export type DeviceType = 'desktop' | 'tablet' | 'phone';

export type MachineRecord = {
  /** Names the machine in calls about it. */
  id: string;
  /** Names the machine to viewers. */
  clientId: string;
  name: string | null;
  hostname: string | null;
  platform: string;
  deviceType?: DeviceType;
  isOnline: boolean;
  lastSeenAt: string | null;
  beingControlled: boolean;
  clientStation: boolean;
};

export type MachineRegistration = {
  clientId: string;
  platform: 'android';
  deviceType: 'phone' | 'tablet';
};

/** A phone that starts to share also says what it is called and what it can do. */
export type HostDeviceRegistration = MachineRegistration & {
  name?: string;
  agentCaps: string[];
  agent: string;
};

const DEVICE_TYPES: readonly DeviceType[] = ['desktop', 'tablet', 'phone'];

/** It often stands before an ID, which a mark in it could turn round. */
function nameIn(value: unknown): string | null {
  const name = asText(value);
  return name === undefined ? null : plainName(name);
}

function machineRecord(entry: unknown): MachineRecord | [] {
  const machine = asObject(entry) ?? {};
  const id = asId(machine.id);
  const clientId = asId(machine.clientId);
  if (!id || !clientId) return [];
  const deviceType = DEVICE_TYPES.find((type) => type === machine.deviceType);
  const lastSeenAt = asText(machine.lastSeenAt) ?? '';
  return {
    id,
    clientId,
    name: nameIn(machine.name),
    hostname: nameIn(machine.hostname),
    platform: asText(machine.platform) ?? '',
    ...(deviceType && { deviceType }),
    isOnline: machine.isOnline === true,
    lastSeenAt: Number.isNaN(Date.parse(lastSeenAt)) ? null : lastSeenAt,
    beingControlled: machine.beingControlled === true,
    clientStation: machine.clientStation === true,
  };
}

const machinePath = (id: string) => `/machines/${encodeURIComponent(id)}`;

/** The account's machines, in the service's order, each once. */
export async function apiGetDevices(signal?: AbortSignal): Promise<MachineRecord[]> {
  const reply = await apiFetch('/machines', signal && { signal });
  const machines = asList(asObject(reply)?.data);
  if (!machines) throw new Error('The service sent no list of machines');
  const byId = new Map(machines.flatMap(machineRecord).map((machine) => [machine.id, machine]));
  return [...byId.values()];
}

export async function apiDeleteDevice(id: string): Promise<void> {
  await apiFetch(machinePath(id), { method: 'DELETE' });
}

/** Puts this device into the account's list of machines. */
export async function registerThisDevice(registration: MachineRegistration): Promise<void> {
  await apiFetch('/machines/register', { method: 'POST', body: JSON.stringify(registration) });
}

/** Whether a failed registration says that this device belongs to another account. */
export function isRegisteredToAnotherAccount(error: unknown): boolean {
  if (!(error instanceof ApiError) || ![403, 409].includes(error.status)) return false;
  const text = `${error.detail ?? ''} ${error.message}`.toLowerCase();
  return text.includes('registered to another account');
}

export class WakeError extends Error {
  override readonly name = 'WakeError';
  readonly kind: 'NO_MAC' | 'NOT_FOUND' | 'UNKNOWN';

  constructor(kind: WakeError['kind'], message: string = kind) {
    super(message);
    this.kind = kind;
  }
}

export class NotifyError extends Error {
  override readonly name = 'NotifyError';
  readonly kind: 'NOT_FOUND' | 'UNKNOWN';

  constructor(kind: NotifyError['kind'], message: string = kind) {
    super(message);
    this.kind = kind;
  }
}

/** Has another machine of the account wake this one. Fails with `WakeError` only. */
export async function apiWakeDevice(id: string): Promise<void> {
  try {
    await apiFetch(`${machinePath(id)}/wake`, { method: 'POST' });
  } catch (error) {
    if (!(error instanceof ApiError)) throw new WakeError('UNKNOWN');
    if (error.status === 400) throw new WakeError('NO_MAC');
    if (error.status === 404) throw new WakeError('NOT_FOUND');
    throw new WakeError('UNKNOWN', `HTTP ${error.status}`);
  }
}

/** Sends a notification to a phone or tablet. Fails with `NotifyError` only. */
export async function apiNotifyDevice(id: string): Promise<void> {
  try {
    await apiFetch(`${machinePath(id)}/notify`, { method: 'POST' });
  } catch (error) {
    if (!(error instanceof ApiError)) throw new NotifyError('UNKNOWN');
    if (error.status === 404) throw new NotifyError('NOT_FOUND');
    throw new NotifyError('UNKNOWN', `HTTP ${error.status}`);
  }
}
