// Registers this phone at sign-in, and again now and then when the user returns to the app.
import { useEffect, useState } from 'react';
import { errorForLog } from '#/api/ApiError';
import { getStableClientId, isClientIdProvisional } from '#/api/clientId';
import { IS_TABLET } from '#/build/deviceClass';
import { onAppActiveChange } from '#/platform/device/appState';
import { createSelfRegistrar, listThisDevice } from './selfRegistration';

/**
 * The flag is checked once the id has been obtained. Throwing here stops the attempt before any
 * request, and the registrar turns the error into a warning.
 */
async function certainClientId(): Promise<string> {
  const clientId = await getStableClientId();
  if (isClientIdProvisional()) {
    throw new Error('The identity is provisional: secure storage is unreadable');
  }
  return clientId;
}

export function useSelfDeviceRegistration(signedIn: boolean, enabled = true): void {
  // Made once per mounted component, so the time of the last attempt outlives a new render.
  const [registrar] = useState(() =>
    createSelfRegistrar({
      // Counts elapsed time, so a change of the phone's clock does not disturb the throttle.
      now: () => performance.now(),
      getClientId: certainClientId,
      register: listThisDevice,
      warn: (text, detail) => console.warn(text, errorForLog(detail)),
      deviceType: IS_TABLET ? 'tablet' : 'phone',
    }),
  );

  useEffect(() => {
    // The forced attempt below starts the 15 minutes anew: a return to the app 10 minutes later
    // sends nothing.
    if (!signedIn || !enabled) return registrar.reset();
    void registrar.attempt(true);
    return onAppActiveChange((active) => {
      if (active) void registrar.attempt(false);
    });
  }, [signedIn, enabled, registrar]);
}
