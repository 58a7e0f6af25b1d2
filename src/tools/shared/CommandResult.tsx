// How a script or an installer ended and what it wrote, and the box at a sheet's foot that holds it.
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { IconButton } from '#/ui/IconButton';
import { LEFT_TO_RIGHT } from '#/ui/leftToRight';
import { live } from '#/ui/live';
import { space, useColors } from '#/ui/theme';
import type { RemoteCommandResult } from '#/webrtc/channels/toolRequesters';
import { Code } from './Code';
import { Label } from './Label';

type CommandResultProps = {
  result: RemoteCommandResult;
  /** The line above the output: green for the exit code 0, amber for any other. */
  children: ReactNode;
};

export function CommandResult({ result: { exit, stdout, stderr }, children }: CommandResultProps) {
  return (
    <View style={styles.result}>
      {/* The output may be of any length, so that it is left to be read. */}
      <Label {...live('status')} kind="detail" tone={exit === 0 ? 'success' : 'warning'}>
        {children}
      </Label>
      {stdout !== '' && <Output text={stdout} />}
      {stderr !== '' && (
        <Code selectable tone="error">
          {stderr}
        </Code>
      )}
    </View>
  );
}

/** Broken at a phone's width, a table can't be read. Sentences are. */
function Output({ text }: { text: string }) {
  const rows = text.split('\n', 100).filter((line) => line.trim().includes('  '));
  if (rows.length < 2) return <Code selectable>{text}</Code>;
  return (
    <View {...LEFT_TO_RIGHT}>
      <ScrollView horizontal persistentScrollbar>
        <Code selectable style={styles.table}>
          {text}
        </Code>
      </ScrollView>
    </View>
  );
}

export function ScriptResult({ result, code }: { result: RemoteCommandResult; code: string }) {
  const t = useTexts();
  return (
    <CommandResult result={result}>
      <Text style={styles.verdict}>
        {t(result.exit === 0 ? 'scriptsLibrary.exitSuccess' : 'scriptsLibrary.exitFailure')}
      </Text>
      {` — ${code}`}
    </CommandResult>
  );
}

/** Why a command has no result. One that may have run all the same hasn't failed. */
export function CommandFailure({ text, mayHaveRun }: { text: string; mayHaveRun?: boolean }) {
  return (
    <Label selectable {...live('alert')} kind="detail" tone={mayHaveRun ? 'warning' : 'error'}>
      {text}
    </Label>
  );
}

type ResultBoxProps = { title: string; onClear: () => void; children: ReactNode };

export function ResultBox({ title, onClear, children }: ResultBoxProps) {
  const t = useTexts();
  const colors = useColors();
  return (
    <View
      style={[styles.box, { backgroundColor: colors.inputBg, borderColor: colors.borderStrong }]}
    >
      <View style={styles.head}>
        <Label kind="name" numberOfLines={1} style={styles.title}>
          {title}
        </Label>
        <IconButton
          name="close"
          size={18}
          accessibilityLabel={t('common.close')}
          onPress={onClear}
        />
      </View>
      <ScrollView persistentScrollbar contentContainerStyle={styles.body}>
        {children}
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  result: { gap: space.xs + 2 },
  // No console is wider.
  table: { maxWidth: 900 },
  verdict: { fontWeight: '700' },
  box: { maxHeight: 180, borderTopWidth: 1, borderBottomWidth: 1 },
  head: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingStart: space.lg,
    paddingEnd: space.md,
  },
  title: { flex: 1 },
  body: { paddingHorizontal: space.lg, paddingBottom: space.md },
});
