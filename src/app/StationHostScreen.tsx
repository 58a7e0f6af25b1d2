// A client station's home: the host screen, with the way out of an enrolment that the service no longer
// knows.
import { useState } from 'react';
import { useHost } from '#/host/HostProvider';
import { HostScreen } from '#/host/screen/HostScreen';
import { type TextKey, useTexts } from '#/i18n/i18n';
import { leaveRevokedStation, StationError } from '#/station/enrollment';
import { useStation } from '#/station/stationStore';

export function StationHostScreen({ onSettings }: { onSettings: () => void }) {
  const t = useTexts();
  const { stop } = useHost();
  // Passed on to the host screen, which gets the state, the error and the action together as
  // `clientStation`.
  const denied = useStation().server === 'denied';
  const [error, setError] = useState<TextKey | null>(null);

  const leave = async () => {
    // A new attempt takes the message of the last one away first.
    setError(null);
    // Sharing ends before the enrolment is left. It stands outside the `try`, so the messages
    // below speak only of the leaving.
    await stop();
    try {
      await leaveRevokedStation();
    } catch (reason) {
      // Only the code `STILL_ENROLLED` has a text of its own; other failures, of whatever type,
      // are shown as a network error.
      const stands = reason instanceof StationError && reason.code === 'STILL_ENROLLED';
      setError(stands ? 'clientStation.stillEnrolled' : 'clientStation.errNetwork');
    }
  };
  return (
    <HostScreen
      onSettings={onSettings}
      clientStation={{ denied, leaveError: error && t(error), onLeave: () => void leave() }}
    />
  );
}
