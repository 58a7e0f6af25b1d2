// Answers a program that asks for an administrator on the remote computer.
import { useEffect, useEffectEvent } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useLifetime } from '#/common/useLifetime';
import { type TextKey, useTexts } from '#/i18n/i18n';
import { confirmDialog } from '#/ui/dialogs/dialogs';
import { font, space } from '#/ui/theme';
import type { ApproveUacFailure } from '#/webrtc/channels/hidMessages';
import { useSession } from '../ground/SessionContext';
import { sessionColors, sessionRadius } from '../ground/sessionTheme';
import { useDeliver } from '../input/useDeliver';

export function ElevationControls() {
  const t = useTexts();
  const { client, status, secureDesktop, viewOnly, showToast } = useSession();
  const deliver = useDeliver();
  const until = useLifetime();

  const explain = useEffectEvent((reason: Parameters<typeof approveUacFailureKey>[0]) =>
    showToast(t(approveUacFailureKey(reason)), 'problem'),
  );
  useEffect(
    () => client?.onApproveUacResult.listen((ok, reason) => void (ok || explain(reason))),
    [client],
  );

  const approve = async () => {
    // The question is about the prompt that shows now. Once that has gone, or the connection is a new
    // one, it may be another prompt.
    const prompt = new AbortController();
    const withdraw = () => prompt.abort();
    const watches = [
      client?.onSecureActive.listen((active) => void (active || withdraw())),
      client?.onStateChange.listen(withdraw),
    ];
    const isSure = await confirmDialog({
      title: t('session.uacApproveConfirmTitle'),
      message: t('session.uacApproveConfirmBody'),
      action: t('session.uacApproveConfirm'),
      until: AbortSignal.any([until, prompt.signal]),
    });
    for (const stop of watches) stop?.();
    if (isSure) deliver([{ kind: 'approve_uac' }]);
  };

  // An answer that waited for the link could meet a later prompt.
  if (!secureDesktop || status !== 'connected') return null;
  return (
    <View style={styles.controls}>
      <Text style={styles.badge}>{t('session.uacBadge')}</Text>
      {/* Nothing that whoever only watches could send. */}
      {!viewOnly && (
        <>
          <Answer
            label={t('session.uacApprove')}
            text={`✅ ${t('session.uacApproveShort')}`}
            onPress={() => void approve()}
          />
          <Answer
            label={t('session.uacDecline')}
            text={t('session.uacDeclineShort')}
            onPress={() => deliver([{ kind: 'decline_uac' }])}
          />
        </>
      )}
    </View>
  );
}

function Answer({ label, text, onPress }: { label: string; text: string; onPress: () => void }) {
  return (
    <Pressable
      role="button"
      aria-label={label}
      onPress={onPress}
      style={({ pressed }) => [styles.answer, pressed && { opacity: 0.6 }]}
    >
      <Text style={styles.text}>{text}</Text>
    </Pressable>
  );
}

function approveUacFailureKey(reason: ApproveUacFailure | undefined): TextKey {
  switch (reason) {
    case 'optin_disabled':
      return 'session.uacApproveFailedOptin';
    case 'prompt_hidden':
      return 'session.uacApproveFailedHidden';
    default:
      return 'session.uacApproveFailedGeneric';
  }
}

const styles = StyleSheet.create({
  controls: {
    maxWidth: '100%',
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.xs + 2,
    padding: space.xs,
    paddingStart: space.md,
    borderRadius: sessionRadius.panel,
    backgroundColor: sessionColors.bar,
  },
  badge: { color: sessionColors.text, fontSize: font.label, fontWeight: '700' },
  answer: {
    minHeight: 40,
    justifyContent: 'center',
    paddingHorizontal: space.md,
    borderRadius: sessionRadius.button,
    backgroundColor: sessionColors.raised,
  },
  text: { color: sessionColors.text, fontSize: font.label, fontWeight: '600' },
});
