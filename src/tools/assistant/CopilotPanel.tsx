// The technician describes a problem; the assistant looks at the remote device, proposes what to do
// and concludes.
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import {
  ActivityIndicator,
  ScrollView,
  type ScrollViewInstance,
  StyleSheet,
  View,
} from 'react-native';
import { reportScriptExecuted } from '#/api/auditLog';
import type { OrgMembership } from '#/api/organizations';
import { useTexts } from '#/i18n/i18n';
import { Composer } from '#/ui/Composer';
import { IconButton } from '#/ui/IconButton';
import { live } from '#/ui/live';
import { Placeholder } from '#/ui/Placeholder';
import { space, useColors } from '#/ui/theme';
import { useCopy } from '#/ui/useCopy';
import { Label } from '../shared/Label';
import { SmallButton } from '../shared/SmallButton';
import { type ToolProps, ToolSheet } from '../shared/ToolSheet';
import { ApprovalCard } from './ApprovalCard';
import { type CopilotThreadItem, copilotScriptName, useCopilot } from './Copilot';
import { Said, ToolCard } from './ThreadItems';
import { useOrganizations } from './useOrganizations';

type CopilotPanelProps = ToolProps & {
  /**
   * Hears the thread once at the start and again whenever it changes.
   */
  onThreadChange: (thread: readonly CopilotThreadItem[]) => void;
  machineClientId: string;
  /** On whose account the assistant works in this session; before any choice, the first organisation's. */
  chosen: OrgMembership | null;
  onChoose: (membership: OrgMembership) => void;
};

/**
 * The conversation lives in useCopilot; only what concerns the display is kept here: the draft,
 * the unfolded observations and the scroll position. The conversation is reset when this component
 * unmounts, so hiding the sheet keeps it only as long as the panel stays mounted.
 */
export function CopilotPanel({
  client,
  onThreadChange,
  machineClientId,
  chosen,
  onChoose,
  ...sheet
}: CopilotPanelProps) {
  const { visible, isConnected } = sheet;
  const t = useTexts();
  const colors = useColors();
  // The callback is handed over at the tap on Approve, so a script that ends much later is still
  // reported for the machine it was approved on. It is called even if the conversation has been
  // reset meanwhile.
  const copilot = useCopilot({
    onScriptExecuted: ({ why, shell, exit }) => {
      const name = copilotScriptName(why);
      void reportScriptExecuted({ name, source: 'ai', shell, exit, machineClientId });
    },
  });
  const { thread, running, held, unanswered } = copilot;
  const { list, error } = useOrganizations(visible);
  /** Null until something is written: then the question that got no answer stands in the field. */
  const [draft, setDraft] = useState<string | null>(null);
  // An emptied field is an empty string, not null, so the unanswered question does not come back
  // while the user is deleting it.
  const question = draft ?? unanswered;
  const [expanded, setExpanded] = useState<readonly number[]>([]);
  const { copied, copy } = useCopy<number>(visible);
  const view = useRef<ScrollViewInstance>(null);

  // An effect event sees the latest callback without being a dependency. A parent that passes a
  // new function at each render therefore does not set off the effect; only a new thread does.
  const tell = useEffectEvent(onThreadChange);
  useEffect(() => tell(thread), [thread]);

  // The fallback is not reported through onChoose, so chosen stays null until a button is pressed.
  const membership = chosen ?? list?.[0];
  const isViewer = membership?.role === 'viewer';
  const choose = (next: OrgMembership) => {
    // A conversation must not go on under another account, so it is cleared before the change.
    // Pressing the organisation already selected keeps the thread.
    if (next !== membership) copilot.reset();
    onChoose(next);
  };
  const send = () => {
    if (!client || !membership) return;
    // Back to null, so that the field follows the unanswered question again: empty once the
    // question is accepted, refilled if it fails or is called off.
    setDraft(null);
    void copilot.start(client, membership.organization.id, question);
  };

  // Grows when a script's answer arrives, which can change the height of a card above the pending
  // one. A late answer that turns a card from "unknown" to "done" takes it from 0 to 1, for
  // instance. The cards get this number to tell that they may have moved under the finger.
  const answers = thread.filter(
    (item) => item.kind === 'approval' && (item.status === 'done' || item.status === 'error'),
  ).length;
  // Item ids are never reused within a conversation, even after a reset, so they serve as keys and
  // as marks for what is unfolded, held or copied.
  const draw = (item: CopilotThreadItem) => {
    const { id } = item;
    if (item.kind === 'tool') {
      const isOpen = expanded.includes(id);
      const toggle = () =>
        setExpanded(isOpen ? expanded.filter((one) => one !== id) : [...expanded, id]);
      return <ToolCard key={id} item={item} isOpen={isOpen} onToggle={toggle} />;
    }
    if (item.kind !== 'approval') return <Said key={id} kind={item.kind} text={item.text} />;
    return (
      <ApprovalCard
        key={id}
        item={item}
        isHeld={held?.itemId === id}
        isBusy={running}
        answers={answers}
        isConnected={isConnected}
        isCopied={copied === id}
        onApprove={() => client && void copilot.approve(client, id)}
        onReject={() => client && void copilot.reject(client, id)}
        onCopy={() => {
          // The script goes to the clipboard of the remote device as well as to the local one;
          // without a client only the local copy is made.
          client?.sendClipboard(item.script);
          void copy(item.script, id);
        }}
      />
    );
  };

  // Whoever unfolds an earlier observation wants to read it, not to be taken to the end.
  const followed = useRef(thread);
  const follow = () => {
    // The thread is a new array after each change, so comparing references is enough. Unfolding a
    // card changes the content's height but not the thread, and the view stays where it is.
    if (followed.current !== thread) view.current?.scrollToEnd({ animated: true });
    followed.current = thread;
  };

  // An empty list leaves no membership and gets the text about having no organisation; a failed
  // request without a list shows its error. The field can be edited while offline or by a viewer,
  // but sending needs a connection, another role and a question that is not blank.
  return (
    <ToolSheet
      {...sheet}
      title="ai.title"
      icon="hardware-chip-outline"
      height="88%"
      diagName="copilot"
      offlineText="ai.needConnection"
      actions={
        thread.length > 0 && (
          <IconButton
            name="refresh-outline"
            accessibilityLabel={t('ai.newDiagnostic')}
            disabled={running}
            onPress={() => copilot.reset()}
          />
        )
      }
    >
      {list && membership ? (
        <ScrollView
          ref={view}
          keyboardShouldPersistTaps="handled"
          onContentSizeChange={follow}
          onLayout={() => view.current?.scrollToEnd({ animated: false })}
          contentContainerStyle={styles.thread}
        >
          <Organizations list={list} selected={membership} onChoose={choose} />
          {isViewer && <Label tone="warning">{t('ai.viewerRole')}</Label>}
          {thread.length === 0 && <Label tone="plain">{t('ai.hint')}</Label>}
          {thread.map(draw)}
          {running && (
            <View {...live('status')} style={styles.row}>
              <ActivityIndicator color={colors.accent} />
              <Label kind="detail">{t('ai.thinking')}</Label>
              <SmallButton label={t('common.cancel')} tone="plain" onPress={copilot.callOff} />
            </View>
          )}
        </ScrollView>
      ) : list || error ? (
        <Placeholder icon="people-outline" failed={!list} text={error ?? t('ai.noOrg')} />
      ) : (
        <Placeholder busy />
      )}
      <Composer
        placeholder={t('ai.placeholder')}
        sendLabel={t('ai.diagnose')}
        maxLength={2000}
        text={question}
        onChange={setDraft}
        editable={membership !== undefined && !running}
        running={running}
        canSend={
          isConnected && membership !== undefined && !isViewer && !running && question.trim() !== ''
        }
        onSend={send}
      />
    </ToolSheet>
  );
}

type OrganizationsProps = {
  list: readonly OrgMembership[];
  selected: OrgMembership;
  onChoose: (membership: OrgMembership) => void;
};

/**
 * Selection compares object references, not ids, so the selected membership has to be the very
 * object from the list for its button to be marked.
 */
function Organizations({ list, selected, onChoose }: OrganizationsProps) {
  if (list.length === 1) return <Label kind="detail">{selected.organization.name}</Label>;
  return (
    <View style={styles.row}>
      {list.map((membership) => (
        <SmallButton
          key={membership.organization.id}
          label={membership.organization.name}
          selected={membership === selected}
          onPress={() => onChoose(membership)}
        />
      ))}
    </View>
  );
}

/**
 * The row serves both the organisation buttons and the progress line with Cancel; it wraps, so
 * that many or long names stay on screen.
 */
const styles = StyleSheet.create({
  thread: { gap: space.md, padding: space.lg },
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: space.sm },
});
