// The module that sends the app to the background without ending it; null where the build has none.
import { nativeModule } from '../modules/nativeModule';

export const moduleNatif = nativeModule('ZqrAppTask');
