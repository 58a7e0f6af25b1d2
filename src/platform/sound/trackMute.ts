// The mute of a build without the native one: the microphone's own tracks give silence.
import type { AppModules } from '../modules/appModules';

type Track = { enabled: boolean; readonly readyState: string };

let microphones: Track[] = [];
let isMuted = false;

function obey(): void {
  microphones = microphones.filter((track) => track.readyState !== 'ended');
  for (const track of microphones) track.enabled = !isMuted;
}

/** Puts a microphone's tracks under the mute, also under one that was asked before they existed. */
export function holdMicrophone(tracks: Track[]): void {
  microphones.push(...tracks);
  obey();
}

export const trackMute: AppModules['MicMute'] = {
  async setMuted(on) {
    isMuted = on;
    obey();
    return true;
  },
  isInstalled: async () => true,
};
