// Asks whether the app may listen through the microphone.
import { PermissionsAndroid, type Rationale } from 'react-native';

/** Gives the user's answer; the rationale shows when they have refused before. */
export async function askForMicrophone(rationale: Rationale): Promise<boolean> {
  const answer = await PermissionsAndroid.request('android.permission.RECORD_AUDIO', rationale);
  return answer === 'granted';
}
