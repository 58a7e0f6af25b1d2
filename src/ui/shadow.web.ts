// A browser draws nothing for an elevation; it gets soft shadows of the same three heights.
import type { ViewStyle } from 'react-native';

const BOX_SHADOW = {
  1: '0 1px 2px rgba(2, 6, 23, 0.12), 0 2px 6px rgba(2, 6, 23, 0.08)',
  2: '0 2px 4px rgba(2, 6, 23, 0.12), 0 6px 16px rgba(2, 6, 23, 0.14)',
  3: '0 4px 8px rgba(2, 6, 23, 0.16), 0 16px 40px rgba(2, 6, 23, 0.28)',
} as const;

export function shadow(level: 1 | 2 | 3): ViewStyle {
  return { boxShadow: BOX_SHADOW[level] };
}
