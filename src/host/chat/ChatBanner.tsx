// A viewer's latest message, at the top of whatever shows, below the app's own banners. A tap takes it
// away, and so does time.
import { useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react';
import { Animated, Pressable, StyleSheet, Text } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { live } from '#/ui/live';
import { textStartStyle } from '#/ui/rtl';
import { font, radius, shadow, space, useColors } from '#/ui/theme';
import { bannersEnd } from '#/ui/topInset';
import type { ChatBannerState } from '../ground/bannerText';

const CHAT_BANNER_DURATION_MS = 5000;
const FADE_IN_MS = 180;

type ChatBannerProps = { banner: ChatBannerState; onDismiss: () => void };

/** Mount it anew for each message. */
export function ChatBanner({ banner, onDismiss }: ChatBannerProps) {
  const colors = useColors();
  const { top } = useSafeAreaInsets();
  // What a viewer writes must not hide that somebody is in, nor the way to put them out.
  const free = Math.max(top, useSyncExternalStore(bannersEnd.subscribe, bannersEnd.get));
  const [opacity] = useState(() => new Animated.Value(0));
  const dismiss = useEffectEvent(onDismiss);
  useEffect(() => {
    const fade = Animated.timing(opacity, {
      toValue: 1,
      duration: FADE_IN_MS,
      useNativeDriver: false,
    });
    fade.start();
    const timer = setTimeout(() => dismiss(), CHAT_BANNER_DURATION_MS);
    return () => {
      fade.stop();
      clearTimeout(timer);
    };
  }, [opacity]);

  return (
    <Animated.View pointerEvents="box-none" style={[styles.place, { top: free + 6, opacity }]}>
      <Pressable
        {...live('alert')}
        onPress={onDismiss}
        style={[
          styles.banner,
          { backgroundColor: colors.cardElevated, borderColor: colors.accent },
        ]}
      >
        <Text numberOfLines={1} style={[styles.sender, textStartStyle(), { color: colors.accent }]}>
          {`💬 ${banner.sender}`}
        </Text>
        <Text numberOfLines={2} style={[styles.text, textStartStyle(), { color: colors.text }]}>
          {banner.text}
        </Text>
      </Pressable>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  place: { position: 'absolute', start: space.md, end: space.md, alignItems: 'center' },
  banner: {
    width: '100%',
    maxWidth: 420,
    gap: 2,
    paddingHorizontal: space.lg,
    paddingVertical: space.md,
    borderRadius: radius.lg,
    borderWidth: 1,
    ...shadow(3),
  },
  sender: { fontSize: font.label, fontWeight: '700' },
  text: { fontSize: font.body, lineHeight: 21 },
});
