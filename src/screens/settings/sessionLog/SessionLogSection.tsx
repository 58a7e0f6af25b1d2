// Reads and erases the log of who was on this device.
import { useState } from 'react';
import { useLifetime } from '#/common/useLifetime';
import {
  clearSessionAudit,
  readSessionAudit,
  type SessionAuditRecord,
} from '#/host/audit/sessionAudit';
import { useTexts } from '#/i18n/i18n';
import { BottomSheet } from '#/ui/BottomSheet';
import { showDialog } from '#/ui/dialogs/dialogs';
import { Row } from '#/ui/Row';
import { RowCard, Section } from '../../shared/Section';
import { SessionLog } from './SessionLog';

export function SessionLogSection() {
  const t = useTexts();
  const until = useLifetime();
  // Filled anew each time the log is opened; while the sheet is up, records that are added later
  // do not appear in it.
  const [records, setRecords] = useState<SessionAuditRecord[]>([]);
  const [isOpen, setOpen] = useState(false);

  // The sheet opens after the records have been read, so it does not show the placeholder for an
  // empty log in the meantime. If the reading fails, it stays closed. Reversing puts the last
  // record on top.
  const open = async () => {
    setRecords((await readSessionAudit()).reverse());
    setOpen(true);
  };
  // Pressing the row erases nothing yet; that is left to the destructive button of the dialog.
  const askToClear = () =>
    showDialog({
      title: t('sessionLog.clearConfirmTitle'),
      message: t('sessionLog.clearConfirmBody'),
      buttons: [
        { label: t('sessionLog.clearCancel'), style: 'cancel' },
        {
          label: t('sessionLog.clearOk'),
          style: 'destructive',
          // The records on the page are dropped once the stored ones are gone. If the erasing
          // fails, the list keeps showing what it had read.
          onPress: () => void clearSessionAudit().then(() => setRecords([])),
        },
      ],
      until,
    });

  return (
    <Section label={t('sessionLog.sectionLabel')}>
      <RowCard>
        <Row
          first
          icon="document-text-outline"
          label={t('sessionLog.viewLabel')}
          sublabel={t('sessionLog.viewSub')}
          onPress={() => void open()}
        />
        <Row danger icon="trash-outline" label={t('sessionLog.clearLabel')} onPress={askToClear} />
      </RowCard>
      <BottomSheet
        visible={isOpen}
        title={t('sessionLog.modalTitle')}
        closeLabel={t('common.close')}
        onClose={() => setOpen(false)}
      >
        <SessionLog records={records} />
      </BottomSheet>
    </Section>
  );
}
