// What this phone says that it is and can do, to the signalling server and to the service.
import { APP_VERSION } from '#/build/edition';

export const HOST_CAPS = ['host.screen', 'host.input', 'host.files', 'host.clipboard'] as const;
export const HOST_AGENT = `zqr-android/${APP_VERSION}`;
