// How this computer words what it says on the "hid" channel. Each of these wordings is as good as the
// others.
import { asText, parseJson } from '../../../src/common/json.ts';
import type { Habits } from '../../Habits.ts';
import type { HostMessage } from './Visit.ts';

export function wordingOf(habits: Habits, message: HostMessage): string {
  return JSON.stringify(message, (name, value) => {
    // An account may have no full name.
    if (name === 'display' && !value)
      return habits.choose('no full name', [value, null, undefined]);
    if (name === 'telemetry') return habits.choose('telemetry', [value, { report: value }]);
    if (name === 'data') return habits.choose('inventory', [value, parseJson(asText(value) ?? '')]);
    return habits.inJson(name, value);
  });
}
