/*
 * Opens the kit's dialogs and sheets from a card of rows. Dialogs are started by a call and are
 * given `until`, while the two sheets stay in the tree and are shown by one piece of state.
 * Answers and picks come back into local state and appear as sublabels of the rows, so nothing
 * here logs out or stores a setting.
 */
import { useState } from 'react';
import { useLifetime } from '#/common/useLifetime';
import { useTexts } from '#/i18n/i18n';
import { BottomSheet } from '../BottomSheet';
import { Card } from '../Card';
import { confirmDialog, showDialog } from '../dialogs/dialogs';
import { KeyboardSafeScrollView } from '../keyboard/KeyboardSafeScrollView';
import { PrimaryButton } from '../PrimaryButton';
import { OptionPickerSheet } from '../pickers/OptionPickerSheet';
import { Row } from '../Row';
import { TextField } from '../TextField';
import { space, useColors } from '../theme';
import { Samples } from './Samples';

/**
 * The position makes the code: `Office`, at index 2, gets 100000002. Even positions get the online
 * colour and odd ones the offline colour. The names also serve as React keys in the form, so they
 * must differ from each other.
 */
const MACHINES = ['Reception', 'Workshop', 'Office', 'Warehouse', 'Laboratory', 'Studio'];

export function OverlaySamples() {
  const t = useTexts();
  const until = useLifetime();
  const colors = useColors();
  // One value for both sheets, so they can't be open together; null means that neither is.
  const [open, setOpen] = useState<'machines' | 'form' | null>(null);
  // Holds a code, not a name, and has to be one that the options below produce. At the start it
  // selects `Office`, and the row shows the code itself.
  const [machine, setMachine] = useState('100000002');
  const [answer, setAnswer] = useState('');
  const close = () => setOpen(null);

  // Used by the question row and by the button inside the form sheet. From there the dialog is
  // asked for while the sheet is still open, which shows the one on top of the other.
  const ask = async () => {
    const yes = await confirmDialog({
      until,
      title: t('settings.logoutConfirmTitle'),
      message: t('settings.logoutConfirmMsg'),
      action: t('settings.logoutConfirm'),
      destructive: true,
    });
    // Stays empty until the first question is settled; after that the row keeps the latest result.
    setAnswer(yes ? 'Yes' : 'No');
  };

  // The notice has a single button and the question with long answers has two and can't be
  // dismissed otherwise. Their buttons have no `onPress`, so unlike the real capture hint with the
  // same texts, this one remembers nothing. The form sheet repeats a field for each name, which
  // gives the scroll view enough content to try the keyboard with.
  return (
    <Samples of="Dialogs and sheets">
      <Card padded={false} style={{ paddingHorizontal: space.lg }}>
        <Row first label="Question" sublabel={answer} onPress={() => void ask()} />
        <Row
          label="Notice"
          onPress={() =>
            showDialog({
              until,
              title: t('host.controlledBlockTitle'),
              message: t('host.controlledBlockMessage'),
              buttons: [{ label: t('host.controlledBlockClose') }],
            })
          }
        />
        <Row
          label="Question with long answers"
          onPress={() =>
            showDialog({
              until,
              title: t('capture.hintTitle'),
              message: t('capture.hintBody'),
              dismissable: false,
              buttons: [
                { label: t('capture.hintNever'), style: 'cancel' },
                { label: t('capture.hintContinue') },
              ],
            })
          }
        />
        <Row label="Picker with search" sublabel={machine} onPress={() => setOpen('machines')} />
        <Row label="Sheet with a form" onPress={() => setOpen('form')} />
      </Card>
      <OptionPickerSheet
        visible={open === 'machines'}
        title={t('devices.title')}
        options={MACHINES.map((label, index) => ({
          code: String(100_000_000 + index),
          label,
          dotColor: index % 2 ? colors.offlineGray : colors.onlineGreen,
        }))}
        selected={machine}
        onSelect={setMachine}
        onClose={close}
        searchable
        searchPlaceholder={t('contacts.searchPlaceholder')}
        testID="machine"
      />
      <BottomSheet
        visible={open === 'form'}
        title={t('support.title')}
        subtitle={t('support.subtitle')}
        icon="help-buoy-outline"
        height="85%"
        onClose={close}
      >
        <KeyboardSafeScrollView contentContainerStyle={{ padding: space.lg, gap: space.md }}>
          {MACHINES.map((name) => (
            <TextField key={name} placeholder={name} />
          ))}
          <PrimaryButton label={t('settings.logout')} variant="danger" onPress={() => void ask()} />
        </KeyboardSafeScrollView>
      </BottomSheet>
    </Samples>
  );
}
