// The library's two lists: the repairs that come with the app, and the technician's own scripts.
import { ScrollView, StyleSheet, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { IconButton } from '#/ui/IconButton';
import { Placeholder } from '#/ui/Placeholder';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { font, radius, space, useColors } from '#/ui/theme';
import { useTone } from '#/ui/tones';
import { WarningLine } from '../shared/ConfirmCard';
import { Label } from '../shared/Label';
import { ListRow } from '../shared/ListRow';
import { SmallButton } from '../shared/SmallButton';
import { PREDEFINED_SCRIPTS } from './predefinedScripts';
import type { Runnable } from './useScriptRun';
import type { Snippets } from './useSnippets';

/**
 * `onAsk` only proposes a script. Nothing is sent from these lists: ScriptsPanel opens its card
 * with what it gets here.
 */
type ListProps = { canRun: boolean; onAsk: (script: Runnable) => void };

/**
 * The spread repair carries its script, risk and optional warning to the card. The translated name
 * is added to it, because a Runnable is shown and recorded by `name`, while a repair itself holds
 * only a text key.
 */
export function RepairList({ canRun, onAsk }: ListProps) {
  const t = useTexts();
  const { soft } = useTone('warning');
  return (
    <ScrollView style={styles.list}>
      {PREDEFINED_SCRIPTS.map((repair) => (
        <ListRow
          key={repair.id}
          name={t(repair.nameKey)}
          end={
            <SmallButton
              label={t('scriptsLibrary.runButton')}
              about={t(repair.nameKey)}
              disabled={!canRun}
              onPress={() => onAsk({ ...repair, name: t(repair.nameKey), source: 'library' })}
            />
          }
        >
          <Label kind="name">{t(repair.nameKey)}</Label>
          {repair.risk === 'warn' && (
            <Label kind="detail" tone="warning" style={[styles.badge, { backgroundColor: soft }]}>
              {t('scriptsLibrary.warnBadge')}
            </Label>
          )}
          <Label kind="detail">{t(repair.descKey)}</Label>
          {repair.warningKey && <WarningLine text={repair.warningKey} />}
        </ListRow>
      ))}
    </ScrollView>
  );
}

/**
 * Goes through three states: no list yet shows a busy placeholder, an empty list shows a hint with
 * the add button, and a filled one shows the rows with that same button below them.
 */
export function SnippetList({ snippets, canRun, onAsk }: ListProps & { snippets: Snippets }) {
  const t = useTexts();
  const colors = useColors();
  // An empty array is truthy, so it passes the busy check and reaches the length check further
  // down.
  const { list } = snippets;
  if (!list) return <Placeholder busy />;
  // Built before the branches because both the empty state and the foot of the list use it.
  const add = (
    <PrimaryButton label={t('scriptsLibrary.addSnippet')} icon="add" onPress={snippets.add} />
  );
  if (list.length === 0) {
    return (
      <Placeholder icon="code-slash-outline" text={t('scriptsLibrary.empty')}>
        {add}
      </Placeholder>
    );
  }
  return (
    <ScrollView style={styles.list}>
      {list.map((snippet) => {
        const { id, name, description, script } = snippet;
        // Only the play button depends on `canRun`; editing and removing stay possible during a
        // run or without a connection. A personal script is passed on with risk "warn", which
        // gives its card the warning tone whatever the script holds. `about` tells equal buttons
        // apart for a screen reader, as in "Run, a" and "Run, b".
        const buttons = (
          <View style={styles.buttons}>
            <IconButton
              name="play"
              size={20}
              color={colors.accent}
              accessibilityLabel={t('scriptsLibrary.runButton')}
              about={name}
              disabled={!canRun}
              onPress={() => onAsk({ name, script, risk: 'warn', source: 'personal' })}
            />
            <IconButton
              name="pencil-outline"
              size={20}
              accessibilityLabel={t('scriptsLibrary.editSnippet')}
              about={name}
              onPress={() => snippets.edit(snippet)}
            />
            <IconButton
              name="trash-outline"
              size={20}
              color={colors.error}
              accessibilityLabel={t('devices.remove')}
              about={name}
              onPress={() => snippets.remove(id)}
            />
          </View>
        );
        // The description is a required string that may be empty, so it is compared with '' to
        // leave out a blank line.
        return (
          <ListRow key={id} name={name} end={buttons}>
            <Label kind="name" numberOfLines={1}>
              {name}
            </Label>
            {description !== '' && (
              <Label kind="detail" numberOfLines={2}>
                {description}
              </Label>
            )}
          </ListRow>
        );
      })}
      <View style={styles.below}>{add}</View>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  list: { flex: 1 },
  badge: {
    alignSelf: 'flex-start',
    marginVertical: 2,
    paddingHorizontal: space.sm,
    borderRadius: radius.sm,
    fontSize: font.micro,
    fontWeight: '700',
  },
  // A button's reach goes beyond its edge, and deleting asks no question.
  buttons: { flexDirection: 'row', gap: space.sm },
  below: { padding: space.lg },
});
