// What kind of device a machine is, and what can therefore be asked of it.
import type { DeviceType, MachineRecord } from '#/api/machines';

type Kindred = Pick<MachineRecord, 'deviceType' | 'platform'>;

export function deviceKind({ deviceType, platform }: Kindred): DeviceType {
  if (deviceType) return deviceType;
  return platform === 'android' || platform === 'ios' ? 'phone' : 'desktop';
}

/** Only computers listen for a wake-up packet. */
export function canWakeDevice(machine: Kindred): boolean {
  return deviceKind(machine) === 'desktop';
}

export function canNotifyDevice(machine: Kindred): boolean {
  return deviceKind(machine) !== 'desktop';
}
