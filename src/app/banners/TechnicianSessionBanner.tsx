// Says on every screen of a client station that a technician is signed in, and for how long.
import { useEffect, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import {
  endTechnicianSession,
  formatRemaining,
  type TechnicianSession,
} from '#/station/technicianSession';
import { textStartStyle } from '#/ui/rtl';
import { font, radius, space, useColors } from '#/ui/theme';

const TICK_MS = 1000;

/**
 * The session's end is read from `session` at each drawing, so a changed `expiresAt` shows without
 * a new timer.
 */
export function TechnicianSessionBanner({ session }: { session: TechnicianSession }) {
  const t = useTexts();
  const { warning } = useColors();
  // `Date.now` is passed uncalled: React calls it once, for the first drawing.
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    // Each tick reads the clock anew instead of counting down, so late or skipped ticks add up to
    // no error.
    const timer = setInterval(() => setNow(Date.now()), TICK_MS);
    // Without this the timer would go on after the banner has gone.
    return () => clearInterval(timer);
  }, []);

  // With 90,000 ms left, the next tick gives about 89,000. Past the end the difference is
  // negative, and it is passed on as it is; the countdown itself ends no session.
  const remaining = formatRemaining(session.expiresAt - now);
  return (
    <View style={[styles.strip, { borderColor: warning }]}>
      <Text numberOfLines={2} style={[styles.text, textStartStyle(), { color: warning }]}>
        {t('clientStation.sessionBanner', { remaining })}
      </Text>
      <Pressable
        role="button"
        hitSlop={space.md}
        onPress={() => endTechnicianSession('ended')}
        style={({ pressed }) => pressed && styles.pressed}
      >
        <Text style={[styles.end, { color: warning }]}>{t('clientStation.endSession')}</Text>
      </Pressable>
    </View>
  );
}

const styles = StyleSheet.create({
  strip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.md,
    margin: space.sm,
    paddingVertical: space.sm,
    paddingHorizontal: space.md,
    borderWidth: 1,
    borderRadius: radius.md,
  },
  text: { flex: 1, fontSize: font.label, fontWeight: '600' },
  end: { fontSize: font.label, fontWeight: '700', textDecorationLine: 'underline' },
  pressed: { opacity: 0.6 },
});
