// PowerShell scripts for the remote computer: ready repairs and the technician's own. Each runs only
// after a card has shown all of it.
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { Notice } from '#/ui/Notice';
import { useSecondTapShield } from '#/ui/SecondTapShield';
import { Segmented } from '#/ui/Segmented';
import { space } from '#/ui/theme';
import type { RemoteCommandResult } from '#/webrtc/channels/toolRequesters';
import { CodeBox } from '../shared/Code';
import { CommandFailure, ResultBox, ScriptResult } from '../shared/CommandResult';
import { ConfirmCard, WarningLine } from '../shared/ConfirmCard';
import { Label } from '../shared/Label';
import type { Outcome } from '../shared/outcome';
import { SmallButton } from '../shared/SmallButton';
import { type ToolProps, ToolSheet, UnlessCramped } from '../shared/ToolSheet';
import { visibleScript } from '../shared/visibleScript';
import { RepairList, SnippetList } from './ScriptLists';
import { SnippetEditor } from './SnippetEditor';
import { type OnExecuted, type Runnable, useScriptRun } from './useScriptRun';
import { useSnippets } from './useSnippets';

/**
 * What remains of ToolProps after the panel takes its own three props goes on to ToolSheet
 * unchanged.
 */
type ScriptsPanelProps = ToolProps & {
  /**
   * Called when a run begins and again when its state changes, then with the earlier entry that
   * the new one replaces.
   */
  onExecuted: OnExecuted;
  /**
   * Ends up in the audit record of each run, to say which computer it was for.
   */
  machineClientId: string;
};

/**
 * A press on Run in either list only fills `asked`. That opens the card, and the card's own button
 * hands the script to `run`. The hooks for snippets and runs are called here and not in the lists,
 * so a draft and the outputs outlive a change of tab.
 */
export function ScriptsPanel({ client, onExecuted, machineClientId, ...sheet }: ScriptsPanelProps) {
  const t = useTexts();
  const [tab, setTab] = useState<'repairs' | 'snippets'>('repairs');
  const [asked, setAsked] = useState<Runnable | null>(null);
  const snippets = useSnippets(sheet.visible);
  const { outputs, running, run, callOff, clear } = useScriptRun(machineClientId, onExecuted);
  // The newest output comes first, and `latest` is undefined while there is none. Keys below count
  // back from the end: two earlier outputs get -2 and -1, and when a third joins in front it gets
  // -3, so the older views keep their keys.
  const [latest, ...earlier] = outputs;
  // The card's button depends on this too, so a connection lost while the card is open blocks the
  // run.
  const canRun = sheet.isConnected && !running;
  const { draft, saveError } = snippets;
  // A draft stays in place while the repairs are shown, so the tab has to count as well: on the
  // repairs tab the output may appear although a draft exists.
  const isWriting = tab === 'snippets' && draft !== null;
  // Removing asks no question, and its button comes to lie where Save or another row's one was.
  useSecondTapShield(sheet.visible && (isWriting ? 'editor' : `${snippets.list?.length} snippets`));

  return (
    <ToolSheet {...sheet} title="scriptsLibrary.title" icon="build-outline">
      <UnlessCramped>
        <View style={styles.tabs}>
          <Segmented
            options={[
              { value: 'repairs', label: t('scriptsLibrary.tabRepairs') },
              { value: 'snippets', label: t('scriptsLibrary.tabSnippets') },
            ]}
            value={tab}
            onChange={setTab}
          />
        </View>
      </UnlessCramped>
      {saveError !== null && (
        <Notice tone="error" text={t('contacts.saveError', { msg: saveError })} />
      )}
      {tab === 'repairs' ? (
        <RepairList canRun={canRun} onAsk={setAsked} />
      ) : draft ? (
        <SnippetEditor draft={draft} onChange={snippets.write} onSave={snippets.save} />
      ) : (
        <SnippetList snippets={snippets} canRun={canRun} onAsk={setAsked} />
      )}
      {running && (
        <Notice busy tone="accent" text={t('scriptsLibrary.executing')}>
          <SmallButton label={t('scriptsLibrary.cancel')} tone="plain" onPress={callOff} />
        </Notice>
      )}
      {/* Above a keyboard there is no room for both the editor and the output. */}
      {latest && !isWriting && (
        <ResultBox title={`${t('scriptsLibrary.outputTitle')} — ${latest.name}`} onClear={clear}>
          <Ending outcome={latest.outcome} />
          {earlier.map(({ name, outcome }, at) => (
            <View key={at - earlier.length} style={styles.earlier}>
              <Label kind="name">{name}</Label>
              <Ending outcome={outcome} />
            </View>
          ))}
        </ResultBox>
      )}
      {asked && (
        <ConfirmCard
          title={t('scriptsLibrary.confirmTitle')}
          tone={asked.risk === 'warn' ? 'warning' : 'accent'}
          icon={asked.risk === 'warn' ? 'alert-circle-outline' : 'build-outline'}
          cancel={t('scriptsLibrary.cancel')}
          onCancel={() => setAsked(null)}
          action={t('scriptsLibrary.runButton')}
          disabled={!canRun}
          onAction={() => {
            // Closes the card first. The handler still holds the script in its own `asked`, so the
            // next line is not affected by the reset.
            setAsked(null);
            // The promise isn't awaited, since progress and result come back through `running` and
            // `outputs`. Without a client the card just closes.
            if (client) void run(client, asked);
          }}
        >
          <Label kind="name">{asked.name}</Label>
          <Label tone="plain">{t('scriptsLibrary.confirmBody')}</Label>
          {asked.warningKey && <WarningLine text={asked.warningKey} />}
          <CodeBox text={visibleScript(asked.script)} />
        </ConfirmCard>
      )}
    </ToolSheet>
  );
}

/**
 * Shows how one run ended, for the latest output and the earlier ones alike.
 */
function Ending({ outcome }: { outcome: Outcome<RemoteCommandResult> }) {
  const t = useTexts();
  const { result } = outcome;
  // A script that ended with a failing exit code still has a result and shows its output and code.
  // The other branch is for runs without an answer, where `mayHaveRun` tells whether the script
  // may have done its work all the same.
  return result ? (
    <ScriptResult result={result} code={`${t('scriptsLibrary.exitCode')}: ${result.exit}`} />
  ) : (
    <CommandFailure text={outcome.error} mayHaveRun={outcome.mayHaveRun} />
  );
}

const styles = StyleSheet.create({
  earlier: { paddingTop: space.md },
  tabs: { paddingHorizontal: space.lg, paddingVertical: space.md },
});
