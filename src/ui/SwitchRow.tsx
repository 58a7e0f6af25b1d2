// A row of a card that turns something on or off; all of it can be pressed.
import { StyleSheet, View } from 'react-native';
import { Row, type RowProps } from './Row';
import { radius, useColors } from './theme';

type SwitchRowProps = Omit<RowProps, 'value' | 'right' | 'onPress' | 'checked'> & {
  value: boolean;
  onChange: (value: boolean) => void;
};

export function SwitchRow({ value, onChange, ...row }: SwitchRowProps) {
  const colors = useColors();
  const track = { backgroundColor: value ? colors.accent : colors.switchOff };
  return (
    <Row
      {...row}
      checked={value}
      onPress={() => onChange(!value)}
      right={
        <View style={[styles.track, track, value && styles.on]}>
          <View style={[styles.thumb, { backgroundColor: colors.onAccent }]} />
        </View>
      }
    />
  );
}

const styles = StyleSheet.create({
  track: { width: 44, flexDirection: 'row', padding: 3, borderRadius: radius.pill },
  on: { justifyContent: 'flex-end' },
  thumb: { width: 20, height: 20, borderRadius: radius.pill },
});
