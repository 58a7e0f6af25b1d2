// The running programs, in the order that the buttons above them choose.
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { space } from '#/ui/theme';
import type { ProcessEntry } from '#/webrtc/channels/processesAndServices';
import { Label } from '../shared/Label';
import { ListRow } from '../shared/ListRow';
import { SmallButton } from '../shared/SmallButton';
import { UnlessCramped } from '../shared/ToolSheet';
import { HostList, type ListProps } from './HostList';
import type { Listed } from './ProcessManager';
import { filterProcesses, formatBytes, sortProcesses } from './processRules';

export type Sort = { by: 'name' | 'cpu' | 'mem'; ascending: boolean };

const COLUMNS = [
  ['name', 'procMgr.colName'],
  ['cpu', 'procMgr.colCpu'],
  ['mem', 'procMgr.colMem'],
] as const;

/** Two lines that grow with the system's font size, and the space around them. */
const heightOfRow = (fontScale: number) => Math.ceil(38 * Math.max(1, fontScale)) + 20;

type ProcessListProps = ListProps & {
  processes: Listed<ProcessEntry>;
  sort: Sort;
  onSort: (sort: Sort) => void;
};

export function ProcessList(props: ProcessListProps) {
  const { processes, filter, sort, onSort, viewOnly, disabled, onAsk } = props;
  const t = useTexts();
  const height = heightOfRow(useWindowDimensions().fontScale);
  const shown = sortProcesses(filterProcesses(processes.list, filter), sort.by, sort.ascending);
  const arrow = sort.ascending ? ' ▲' : ' ▼';
  return (
    <>
      <UnlessCramped>
        <View style={styles.columns}>
          {COLUMNS.map(([by, label]) => (
            <SmallButton
              key={by}
              label={t(label) + (by === sort.by ? arrow : '')}
              selected={by === sort.by}
              onPress={() =>
                onSort({ by, ascending: by === sort.by ? !sort.ascending : by === 'name' })
              }
            />
          ))}
        </View>
      </UnlessCramped>
      <HostList
        known={processes}
        shown={shown}
        rowHeight={height}
        draw={(process) => (
          <ProcessRow key={process.pid} {...{ process, height, viewOnly, disabled, onAsk }} />
        )}
      />
    </>
  );
}

type ProcessRowProps = Omit<ListProps, 'filter'> & { process: ProcessEntry; height: number };

function ProcessRow({ process, height, viewOnly, disabled, onAsk }: ProcessRowProps) {
  const t = useTexts();
  const { pid, name, cpu, mem } = process;
  const terminate = !viewOnly && (
    <SmallButton
      label={t('procMgr.kill')}
      about={name}
      tone="error"
      disabled={disabled}
      onPress={() => onAsk({ kind: 'kill', process })}
    />
  );
  return (
    <ListRow name={name} height={height} end={terminate}>
      <Label kind="name" numberOfLines={1}>
        {name}
      </Label>
      <Label kind="detail" numberOfLines={1}>
        {`PID ${pid} · ${cpu.toFixed(1)}% · ${formatBytes(mem)}`}
      </Label>
    </ListRow>
  );
}

const styles = StyleSheet.create({
  columns: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    gap: space.sm,
    paddingHorizontal: space.lg,
    paddingTop: space.xs,
    paddingBottom: space.sm,
  },
});
