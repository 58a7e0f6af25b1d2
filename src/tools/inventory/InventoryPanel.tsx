// What the remote computer is made of and what is installed on it: to read, to copy and to share.
import { useState } from 'react';
import { useWindowDimensions, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { shareText } from '#/platform/storage/shareText';
import { IconButton } from '#/ui/IconButton';
import { Placeholder } from '#/ui/Placeholder';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { useColors } from '#/ui/theme';
import { useCopy } from '#/ui/useCopy';
import { outcomeOf } from '../shared/outcome';
import { type ToolProps, ToolSheet } from '../shared/ToolSheet';
import { InventoryView } from './InventoryView';
import { buildInventoryCsv } from './inventoryCsv';
import { type InventoryReport, parseInventoryReport } from './inventoryReport';
import { buildInventoryText } from './inventorySections';

const COPIED_MS = 2000;
/** Below this width, four buttons and an icon leave the title no room. */
const NARROW_WINDOW = 440;

export function InventoryPanel({ client, ...sheet }: ToolProps) {
  const t = useTexts();
  const colors = useColors();
  const [report, setReport] = useState<InventoryReport | null>(null);
  const [loading, setLoading] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const { copied, copy } = useCopy<InventoryReport>(sheet.visible, COPIED_MS);
  const isCopied = !loading && copied === report;
  const isCrowded = useWindowDimensions().width < NARROW_WINDOW && report !== null;
  const cannotCollect = !sheet.isConnected || loading;

  const collect = async () => {
    if (!client || cannotCollect) return;
    setLoading(true);
    const read = await outcomeOf(async () => parseInventoryReport(await client.requestInventory()));
    // After a failure the report before can still be copied and shared.
    if (read.result) setReport(read.result);
    setError(read.error ?? null);
    setLoading(false);
  };

  const actions = (
    <>
      <IconButton
        name="refresh-outline"
        accessibilityLabel={t(report ? 'inventory.refresh' : 'inventory.collect')}
        disabled={cannotCollect}
        onPress={() => void collect()}
      />
      {report && (
        <>
          <IconButton
            name={isCopied ? 'checkmark' : 'copy-outline'}
            color={isCopied ? colors.success : colors.subtext}
            accessibilityLabel={t(isCopied ? 'sessionSummary.copied' : 'inventory.copy')}
            onPress={() => copy(buildInventoryText(report, t), report)}
          />
          <IconButton
            name="share-social-outline"
            accessibilityLabel={t('inventory.exportCsv')}
            onPress={() => shareText(buildInventoryCsv(report, t))}
          />
        </>
      )}
    </>
  );

  return (
    <ToolSheet
      {...sheet}
      title="inventory.title"
      icon={isCrowded ? undefined : 'hardware-chip-outline'}
      {...(isCrowded
        ? { tabs: <View style={{ flexDirection: 'row' }}>{actions}</View> }
        : { actions })}
    >
      {loading ? (
        <Placeholder busy text={t('inventory.loading')} />
      ) : report && error === null ? (
        <InventoryView report={report} />
      ) : (
        <Placeholder
          icon="hardware-chip-outline"
          failed={error !== null}
          text={error ?? t('inventory.noData')}
        >
          <PrimaryButton
            label={t('inventory.collect')}
            disabled={cannotCollect}
            onPress={() => void collect()}
          />
        </Placeholder>
      )}
    </ToolSheet>
  );
}
