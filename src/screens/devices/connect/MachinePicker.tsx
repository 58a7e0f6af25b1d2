// Fills in the ID of a listed machine; connecting stays a step of its own.
import { useState } from 'react';
import type { MachineRecord } from '#/api/machines';
import { useTexts } from '#/i18n/i18n';
import { OptionPickerSheet } from '#/ui/pickers/OptionPickerSheet';
import { useColors } from '#/ui/theme';
import { buildMachinePickerOptions } from './pickerOptions';

const MANY = 8;

type MachinePickerProps = {
  machines: readonly MachineRecord[];
  ownId: string | null;
  selected: string;
  onSelect: (clientId: string) => void;
  onClose: () => void;
};

export function MachinePicker({ machines, ownId, ...picker }: MachinePickerProps) {
  const t = useTexts();
  const { onlineGreen, offlineGray } = useColors();
  // They stay as they are while one is being chosen: a machine that goes off line would move the others.
  const [listed] = useState(machines);
  const options = buildMachinePickerOptions(listed, ownId, {
    online: t('devices.statusOnline'),
    offline: t('devices.statusOffline'),
  });
  return (
    <OptionPickerSheet
      {...picker}
      visible
      title={t('devices.title')}
      options={options.map(({ code, name, isOnline, a11yLabel }) => ({
        // Below each other, so that a long name doesn't cut the ID short.
        code,
        label: name,
        sublabel: code,
        a11yLabel,
        dotColor: isOnline ? onlineGreen : offlineGray,
      }))}
      searchable={options.length > MANY}
      searchPlaceholder={t('contacts.searchPlaceholder')}
    />
  );
}
