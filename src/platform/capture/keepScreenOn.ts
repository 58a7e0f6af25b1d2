// A screen that goes dark ends its own capture, so a host keeps it lit.
import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';
import { attempt } from '../modules/attempt';
import { ScreenRecord } from './ScreenRecord';

const TAG = 'host';

export async function keepScreenOn(on: boolean): Promise<void> {
  if (ScreenRecord.isAvailable) return ScreenRecord.setKeepScreenOn(on);
  await attempt(() => (on ? activateKeepAwakeAsync(TAG) : deactivateKeepAwake(TAG)));
}
