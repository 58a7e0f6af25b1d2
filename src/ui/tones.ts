// The colours that say how a thing stands.
import { useColors } from './theme';

export type Tone = 'plain' | 'accent' | 'success' | 'warning' | 'error';

/** A tone's colour, and a faint one of it to stand on. */
export function useTone(tone: Tone): { color: string; soft: string } {
  const colors = useColors();
  const color = tone === 'plain' ? colors.subtext : colors[tone];
  return { color, soft: `${color}22` };
}
