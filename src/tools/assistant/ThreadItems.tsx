// What the thread shows beside its proposals: what was said, and what the assistant looked at.
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { Bubble } from '#/ui/Bubble';
import { Card } from '#/ui/Card';
import { Icon } from '#/ui/Icon';
import { LinkButton } from '#/ui/LinkButton';
import { space, useColors } from '#/ui/theme';
import { CodeBox } from '../shared/Code';
import { CommandFailure } from '../shared/CommandResult';
import { Label } from '../shared/Label';
import type { ToolItem } from './Copilot';
import { READ_ONLY_TOOLS } from './copilotLoop';

const STATUS_WORD = {
  running: 'ai.toolRunning',
  done: 'ai.toolDone',
  error: 'ai.toolError',
} as const;

export function Said({
  kind,
  text,
}: {
  kind: 'user' | 'reasoning' | 'final' | 'error';
  text: string;
}) {
  const t = useTexts();
  const colors = useColors();
  switch (kind) {
    case 'user':
      return <Bubble isMine text={text} />;
    case 'reasoning':
      return (
        <Label kind="detail" style={styles.reasoning}>
          {text}
        </Label>
      );
    case 'final':
      return (
        <Card elevated={false} style={[styles.card, { backgroundColor: colors.accentSoft }]}>
          <Label kind="name" tone="accent">
            {t('ai.diagnosis')}
          </Label>
          <Label selectable>{text}</Label>
        </Card>
      );
    case 'error':
      return (
        <Card elevated={false} style={[styles.card, { backgroundColor: colors.errorSoft }]}>
          <CommandFailure text={text} />
        </Card>
      );
  }
}

type ToolCardProps = { item: ToolItem; isOpen: boolean; onToggle: () => void };

export function ToolCard({ item, isOpen, onToggle }: ToolCardProps) {
  const t = useTexts();
  const colors = useColors();
  const known = READ_ONLY_TOOLS.find((tool) => tool === item.tool);
  return (
    <Card elevated={false} style={styles.card}>
      <View style={styles.head}>
        {item.status === 'running' && <ActivityIndicator size={18} color={colors.accent} />}
        {item.status === 'done' && (
          <Icon name="hardware-chip-outline" size={18} color={colors.accent} />
        )}
        {item.status === 'error' && (
          <Icon name="alert-circle-outline" size={18} color={colors.error} />
        )}
        <Label kind="name" style={styles.name}>
          {known ? t(`ai.tool.${known}`) : item.tool}
        </Label>
        <Label kind="detail">{t(STATUS_WORD[item.status])}</Label>
      </View>
      {item.status === 'error' && <CommandFailure text={item.error} />}
      {item.status === 'done' && item.observation !== '' && (
        <>
          <LinkButton
            label={t(isOpen ? 'ai.observationHide' : 'ai.observationToggle')}
            icon={isOpen ? 'chevron-up' : 'chevron-down'}
            onPress={onToggle}
            style={styles.toggle}
          />
          {isOpen && <CodeBox text={item.observation} />}
        </>
      )}
    </Card>
  );
}

const styles = StyleSheet.create({
  reasoning: { fontStyle: 'italic' },
  card: { gap: space.sm, padding: space.md },
  head: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  name: { flex: 1 },
  toggle: { alignSelf: 'flex-start', marginVertical: -space.sm, paddingHorizontal: 0 },
});
