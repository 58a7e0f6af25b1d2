// A script that the assistant proposes: why, its whole text, the choice to run it, and what came of it.
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { Card } from '#/ui/Card';
import { Icon } from '#/ui/Icon';
import { font, radius, space, useColors } from '#/ui/theme';
import { useHasBeenSeen } from '#/ui/useHasBeenSeen';
import { CodeBox } from '../shared/Code';
import { CommandFailure, ScriptResult } from '../shared/CommandResult';
import { Label } from '../shared/Label';
import { SmallButton } from '../shared/SmallButton';
import { visibleScript } from '../shared/visibleScript';
import type { ApprovalItem } from './Copilot';

/** With this the assistant begins its reasons for a script that changes the system. */
const CHANGES_THE_SYSTEM = '\u26A0\uFE0F MODIFICATION';

type ApprovalCardProps = {
  item: ApprovalItem;
  /** False for a card that a later one has replaced: it can only be copied. */
  isHeld: boolean;
  isBusy: boolean;
  /** Of scripts. Each makes its card longer, and may come at any time. */
  answers: number;
  isConnected: boolean;
  isCopied: boolean;
  onApprove: () => void;
  onReject: () => void;
  onCopy: () => void;
};

export function ApprovalCard(props: ApprovalCardProps) {
  const { item } = props;
  const t = useTexts();
  const colors = useColors();
  const modifies = item.why.startsWith(CHANGES_THE_SYSTEM);
  const frame = modifies
    ? { borderColor: colors.error, backgroundColor: colors.errorSoft }
    : { borderColor: colors.accent };
  return (
    <Card elevated={false} style={[styles.card, frame]}>
      <View style={styles.row}>
        <Label kind="detail" style={[styles.badge, { backgroundColor: colors.bg }]}>
          {item.shell.toUpperCase()}
        </Label>
        {modifies && (
          <>
            <Icon name="warning-outline" size={16} color={colors.error} />
            <Label kind="detail" tone="error">
              {t('ai.modifies')}
            </Label>
          </>
        )}
      </View>
      {item.why !== '' && <Label>{item.why}</Label>}
      <CodeBox text={visibleScript(item.script)} />
      {/* Moved by an answer, its question has only begun to be seen. */}
      <Standing
        key={item.status === 'pending' ? props.answers : item.status}
        {...props}
        modifies={modifies}
      />
    </Card>
  );
}

function Standing({ item, modifies, ...choice }: ApprovalCardProps & { modifies: boolean }) {
  const t = useTexts();
  const colors = useColors();
  // It comes to lie where something else was, and a tap that was meant for that must not run it. The
  // thread moves until the assistant is done.
  const isSeen = useHasBeenSeen(item.status !== 'pending' || !choice.isBusy);
  switch (item.status) {
    case 'pending':
      return (
        <>
          <View style={styles.row}>
            {choice.isHeld && (
              <>
                <SmallButton
                  label={t('ai.approve')}
                  icon={modifies ? 'play' : 'checkmark'}
                  tone={modifies ? 'error' : 'accent'}
                  disabled={!isSeen || choice.isBusy || !choice.isConnected}
                  onPress={choice.onApprove}
                />
                <SmallButton
                  label={t('ai.reject')}
                  tone="plain"
                  disabled={choice.isBusy}
                  onPress={choice.onReject}
                />
              </>
            )}
            <SmallButton
              label={t(choice.isCopied ? 'ai.copied' : 'ai.copy')}
              tone={choice.isCopied ? 'success' : 'plain'}
              onPress={choice.onCopy}
            />
          </View>
          {choice.isHeld && <Label kind="detail">{t('ai.approvalPendingV2')}</Label>}
        </>
      );
    case 'running':
      return (
        <View style={styles.row}>
          <ActivityIndicator color={colors.accent} />
          <Label kind="detail">{t('ai.executing')}</Label>
        </View>
      );
    case 'refused':
      return <Label kind="detail">{t('ai.refused')}</Label>;
    case 'error':
    case 'unknown':
      return <CommandFailure text={item.execError} mayHaveRun={item.status === 'unknown'} />;
    case 'done':
      return (
        <ScriptResult result={item.result} code={`${t('ai.exitCode')} : ${item.result.exit}`} />
      );
  }
}

const styles = StyleSheet.create({
  card: { gap: space.sm + 2, padding: space.md, borderWidth: 1 },
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: space.sm },
  badge: {
    paddingHorizontal: space.sm,
    paddingVertical: 2,
    borderRadius: radius.sm,
    fontSize: font.micro,
    fontWeight: '700',
  },
});
