// What went wrong, near the control that it concerns. Nothing shows while there is no text.
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from './Icon';
import { live } from './live';
import { textStartStyle } from './rtl';
import { font, space, useColors } from './theme';

export function ErrorLine({ text }: { text: string | null | undefined }) {
  const { error } = useColors();
  if (!text) return null;
  return (
    <View {...live('alert')} style={styles.line}>
      <Icon name="alert-circle" size={18} color={error} />
      <Text style={[styles.text, textStartStyle(), { color: error }]}>{text}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: space.sm, paddingVertical: space.xs },
  text: { flex: 1, fontSize: font.label, lineHeight: 18 },
});
