// A report of the session so far, which the service writes anew at every showing.
import { useEffect, useEffectEvent, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { apiSessionSummary, describeAssistantError } from '#/api/assistant';
import { Epoch } from '#/common/Epoch';
import { useTexts } from '#/i18n/i18n';
import { shareText } from '#/platform/storage/shareText';
import { Placeholder } from '#/ui/Placeholder';
import { space, useColors } from '#/ui/theme';
import { useCopy } from '#/ui/useCopy';
import { CommandFailure } from '../shared/CommandResult';
import { Label } from '../shared/Label';
import { outcomeOf } from '../shared/outcome';
import { SmallButton } from '../shared/SmallButton';
import { type ToolProps, ToolSheet } from '../shared/ToolSheet';
import { buildSummaryPrompt, type SessionDigest } from './summaryPrompt';

type SessionSummaryPanelProps = Pick<ToolProps, 'visible' | 'onClose'> & {
  /** The organisation that writes summaries. */
  orgId: string | null;
  orgName: string;
  machineClientId: string;
  /**
   * Called anew for each summary, so that a retry also covers what happened since the last one.
   */
  buildDigest: () => SessionDigest;
};

export function SessionSummaryPanel({
  orgId,
  orgName,
  machineClientId,
  buildDigest,
  ...sheet
}: SessionSummaryPanelProps) {
  const { visible, onClose } = sheet;
  const t = useTexts();
  const colors = useColors();
  // The initialiser makes one `Epoch` for the panel's whole life. All requests must share it, or a
  // late answer couldn't be told from the latest.
  const [requests] = useState(() => new Epoch());
  /** Null while one is written. After a failure the text before it is still there. */
  const [shown, setShown] = useState<{ summary?: string; error?: string } | null>(null);
  // Undefined while one is being written, and also after a failure with no earlier text; `shown`
  // itself tells the two apart.
  const summary = shown?.summary;
  // The copied mark is tied to there being a text, so it goes as soon as a new summary is begun.
  const { copied, copy } = useCopy<true>(summary !== undefined);

  // `before` is the text to fall back on. Retry hands over the one on screen, since
  // `setShown(null)` takes it away during the wait; the first request of a showing has none.
  const generate = async (organization: string, before?: string) => {
    const isLatest = requests.begin();
    setShown(null);
    const prompt = buildSummaryPrompt(buildDigest());
    const { result, error } = await outcomeOf(
      () => apiSessionSummary(organization, prompt, machineClientId),
      describeAssistantError,
    );
    // A newer request, or hiding the panel, makes this answer stale, and it is dropped. Otherwise
    // a failed retry over the text "A" gives `{ summary: 'A', error }`, which shows the error
    // above the old text, while a first failure leaves `summary` undefined and shows the failed
    // placeholder.
    if (isLatest()) setShown({ summary: result ?? before, error });
  };
  // Reads the current props without being a dependency of the effect. Were `generate` listed
  // there, each render would make a new one and so send another request.
  const generateOnShowing = useEffectEvent((organization: string) => generate(organization));
  useEffect(() => {
    if (!visible || !orgId) return;
    void generateOnShowing(orgId);
    // Runs on hiding, on unmounting and when the organisation changes. Ending the epoch comes with
    // clearing the text, so neither an old summary nor a late answer turns up at the next showing.
    return () => {
      requests.end();
      setShown(null);
    };
  }, [visible, orgId, requests]);

  // The order of the cases matters: no organisation, then waiting, then a failure without text,
  // and last the text, with an error above it if the retry failed. Retry is left out during the
  // wait, whereas Close is there in every case.
  return (
    <ToolSheet {...sheet} title="sessionSummary.title" icon="document-text-outline" height="80%">
      {/* What was said in the session goes to its AI, and its name stands for what comes back. */}
      {orgId && (
        <Label kind="detail" style={styles.writer}>
          {orgName}
        </Label>
      )}
      {!orgId ? (
        <Placeholder icon="people-outline" text={t('sessionSummary.noOrg')} />
      ) : !shown ? (
        <Placeholder busy text={t('sessionSummary.generating')} />
      ) : summary === undefined ? (
        <Placeholder failed text={t('sessionSummary.errGeneric', { msg: shown.error })} />
      ) : (
        <ScrollView contentContainerStyle={styles.page}>
          {shown.error !== undefined && (
            <CommandFailure text={t('sessionSummary.errGeneric', { msg: shown.error })} />
          )}
          <Label selectable>{summary}</Label>
          <Label kind="detail">{t('sessionSummary.privacy')}</Label>
        </ScrollView>
      )}
      <View style={[styles.footer, { borderTopColor: colors.borderStrong }]}>
        {orgId && shown && (
          <SmallButton
            style={styles.button}
            label={t('sessionSummary.retry')}
            icon="refresh-outline"
            tone="plain"
            onPress={() => void generate(orgId, summary)}
          />
        )}
        {summary !== undefined && (
          <>
            <SmallButton
              style={styles.button}
              label={t(copied ? 'sessionSummary.copied' : 'sessionSummary.copy')}
              icon={copied ? 'checkmark' : 'copy-outline'}
              tone={copied ? 'success' : 'accent'}
              onPress={() => copy(summary, true)}
            />
            <SmallButton
              style={styles.button}
              label={t('sessionSummary.share')}
              icon="share-social-outline"
              onPress={() => shareText(summary)}
            />
          </>
        )}
        <SmallButton
          style={styles.button}
          label={t('sessionSummary.close')}
          tone="plain"
          onPress={onClose}
        />
      </View>
    </ToolSheet>
  );
}

const styles = StyleSheet.create({
  writer: { paddingHorizontal: space.lg, paddingTop: space.sm },
  page: { gap: space.lg, padding: space.lg },
  // Half a phone's row, or more where the label needs it.
  button: { flexGrow: 1, minWidth: 130 },
  footer: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    gap: space.xs + 2,
    paddingHorizontal: space.lg,
    paddingTop: space.sm,
    borderTopWidth: StyleSheet.hairlineWidth,
  },
});
