// A strip across a sheet that tells how things stand: a failure, a wait, a link that is down.
import type { ReactNode } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from './Icon';
import { live } from './live';
import { textStartStyle } from './rtl';
import { font, space } from './theme';
import { type Tone, useTone } from './tones';

type NoticeProps = {
  text: string;
  tone: Tone;
  icon?: IconName;
  /** A spinner stands in the icon's place. */
  busy?: boolean;
  /** A button at its end. */
  children?: ReactNode;
};

export function Notice({ text, tone, icon = 'alert-circle-outline', busy, children }: NoticeProps) {
  const { color, soft } = useTone(tone);
  return (
    <View
      {...live(tone === 'error' ? 'alert' : 'status')}
      style={[styles.strip, { backgroundColor: soft }]}
    >
      {busy ? <ActivityIndicator color={color} /> : <Icon name={icon} size={18} color={color} />}
      <Text numberOfLines={4} style={[styles.text, textStartStyle(), { color }]}>
        {text}
      </Text>
      {children}
    </View>
  );
}

/** Lies under the header of every sheet whose work needs a link that is down. */
export function OfflineNotice({ text }: { text: string }) {
  return <Notice tone="warning" icon="cloud-offline-outline" text={text} />;
}

const styles = StyleSheet.create({
  strip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.sm,
    paddingHorizontal: space.lg,
    paddingVertical: space.sm + 2,
  },
  text: { flex: 1, fontSize: font.label, lineHeight: 18, fontWeight: '500' },
});
