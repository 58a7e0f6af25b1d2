// A screen that goes dark ends its own capture and suspends a session, so a host and a session each keep
// it lit. Either may end before the other. Under another app, only plugins/WebRTCSetUp.kt keeps it so.
import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';
import { attempt } from '../modules/attempt';
import { ScreenRecord } from './ScreenRecord';

type Keeper = 'host' | 'session';

const TAG = 'tresolva';
const keepers = new Set<Keeper>();

export async function keepScreenOn(keeper: Keeper, on: boolean): Promise<void> {
  if (on) keepers.add(keeper);
  else keepers.delete(keeper);
  // The app's own module knows no names.
  if (ScreenRecord.isAvailable) return ScreenRecord.setKeepScreenOn(keepers.size > 0);
  // The library takes a tag that outlived its window for one that still keeps the screen lit.
  await attempt(() => deactivateKeepAwake(TAG));
  if (keepers.size > 0) await attempt(() => activateKeepAwakeAsync(TAG));
}
