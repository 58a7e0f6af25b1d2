// The shadow under raised things. Android draws it from an elevation alone.
import type { ViewStyle } from 'react-native';

const ELEVATION = { 1: 2, 2: 5, 3: 10 } as const;

export function shadow(level: 1 | 2 | 3): ViewStyle {
  return { elevation: ELEVATION[level] };
}
