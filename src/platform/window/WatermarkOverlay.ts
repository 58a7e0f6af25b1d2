// Writes a viewer's identity over everything on the phone's screen. Nothing here throws.
import { agrees } from '../modules/attempt';
import { nativeModule } from '../modules/nativeModule';

const native = nativeModule('WatermarkOverlay');

export const WatermarkOverlay = {
  isAvailable: native !== null,

  /** Null takes the writing away. */
  setIdentity: (identity: string | null) => agrees(() => native?.setIdentity(identity)),

  clear: () => agrees(() => native?.clear()),
};
