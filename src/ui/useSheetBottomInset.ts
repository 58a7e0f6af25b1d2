// Keeps the bottom of a sheet clear of the system's gesture or navigation area. `style` goes last
// into the sheet's own style, `bottom` to the `bottomInset` of its `KeyboardSafeView`.
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { sheetBottomPadding } from './keyboard/keyboardRules';

export function useSheetBottomInset(sheet: StyleProp<ViewStyle>): {
  bottom: number;
  style: { paddingBottom: number } | null;
} {
  const inset = useSafeAreaInsets().bottom;
  const style = sheetBottomPadding(StyleSheet.flatten(sheet), inset);
  return { bottom: style ? inset : 0, style };
}
