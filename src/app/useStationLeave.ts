// The way out of an enrolment that the service no longer knows.
import { useState } from 'react';
import { useHost } from '#/host/host';
import { type TextKey, useTexts } from '#/i18n/i18n';
import { leaveRevokedStation, StationError } from '#/station/enrollment';

export type StationLeave = {
  /** Why the device is still a client station, after it was asked to leave. */
  leaveError: string | null;
  onLeave: () => Promise<void>;
};

export function useStationLeave(): StationLeave {
  const t = useTexts();
  const { stop } = useHost();
  const [error, setError] = useState<TextKey | null>(null);

  const onLeave = async () => {
    setError(null);
    await stop();
    try {
      await leaveRevokedStation();
    } catch (reason) {
      const stands = reason instanceof StationError && reason.code === 'STILL_ENROLLED';
      setError(stands ? 'clientStation.stillEnrolled' : 'clientStation.errNetwork');
    }
  };
  return { leaveError: error && t(error), onLeave };
}
