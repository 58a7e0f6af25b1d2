// A glyph of the icon font, turned round under a right-to-left layout when it points somewhere.
// Screen readers skip it: what it means stands in the label of the thing that shows it.
import Ionicons from '@expo/vector-icons/Ionicons';
import type { ComponentProps } from 'react';
import { directionalIconStyle } from './rtl';

export type IconName = ComponentProps<typeof Ionicons>['name'];

export function Icon({ name, size, color }: { name: IconName; size: number; color: string }) {
  return (
    <Ionicons
      aria-hidden
      name={name}
      size={size}
      color={color}
      style={directionalIconStyle(name)}
    />
  );
}
