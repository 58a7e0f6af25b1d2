// What covers a picture that is not live: for what the session waits, or why it is over.
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { type TextKey, useTexts } from '#/i18n/i18n';
import { live } from '#/ui/live';
import { font, space } from '#/ui/theme';
import { useSession } from '../ground/SessionContext';
import { sessionColors, sessionRadius } from '../ground/sessionTheme';
import { CaptureNotValidated } from './CaptureNotValidated';
import { useConnection } from './ConnectionContext';
import { EndOverlay } from './EndOverlay';
import type { SessionSituation } from './sessionSituation';

type Wait = { title: TextKey; body?: TextKey };

const WAITS: Partial<Record<SessionSituation, Wait>> = {
  reconnecting: { title: 'session.reconnecting' },
  capturePending: { title: 'session.captureReauthTitle', body: 'session.captureReauthBody' },
  awaitingConsent: { title: 'session.awaitingConsentTitle' },
  awaitingApproval: { title: 'session.approvalPendingTitle', body: 'session.approvalPendingBody' },
};

/** Whether a text lies over the picture, which is read out as it comes. */
export function isPictureCovered(situation: SessionSituation): boolean {
  return situation in WAITS || situation === 'failed' || situation === 'captureNotValidated';
}

export function ConnectionOverlays() {
  const { situation } = useConnection();
  const wait = WAITS[situation];
  if (situation === 'failed') return <EndOverlay />;
  if (situation === 'captureNotValidated') return <CaptureNotValidated />;
  return wait ? <WaitOverlay {...wait} /> : null;
}

/** Lets touches through: the picture below can still be moved and zoomed. */
function WaitOverlay({ title, body }: Wait) {
  const t = useTexts();
  const { bars } = useSession();
  return (
    <View
      pointerEvents="none"
      style={[styles.cover, { paddingTop: bars.top, paddingBottom: bars.bottom }]}
    >
      <View {...live('status')} style={styles.card}>
        <ActivityIndicator color={sessionColors.text} />
        <View style={styles.texts}>
          <Text style={styles.title}>{t(title)}</Text>
          {body && <Text style={styles.body}>{t(body)}</Text>}
        </View>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  cover: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: sessionColors.dim,
  },
  card: {
    maxWidth: 420,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.md,
    marginHorizontal: space.lg,
    paddingHorizontal: space.lg,
    paddingVertical: space.md,
    borderRadius: sessionRadius.panel,
    backgroundColor: sessionColors.bar,
  },
  texts: { flexShrink: 1, gap: 2 },
  title: { color: sessionColors.text, fontSize: font.body, fontWeight: '600' },
  body: { color: sessionColors.subtext, fontSize: font.label, lineHeight: 19 },
});
