// Every tool that has no place in the bottom bar.
import { useTexts } from '#/i18n/i18n';
import { DockPanel, ToolGrid } from './DockPanel';
import { ToolButton } from './ToolButton';
import type { Tool } from './useTools';

export function MorePanel({ tools }: { tools: readonly Tool[] }) {
  const t = useTexts();
  return (
    <DockPanel name="more" label={t('session.toolMore')}>
      <ToolGrid labels={tools.map(({ label }) => t(label))}>
        {(cell) =>
          tools.map(({ label, isQuick: _isQuick, ...tool }) => (
            <ToolButton key={label} {...tool} label={t(label)} style={cell} />
          ))
        }
      </ToolGrid>
    </DockPanel>
  );
}
