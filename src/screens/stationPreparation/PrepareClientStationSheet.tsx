// The sheet in which a technician makes the code that turns a customer's device into a client station.
// Each opening starts afresh: a code is shown once.
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { BottomSheet } from '#/ui/BottomSheet';
import { ErrorLine } from '#/ui/ErrorLine';
import { Field, Labelled } from '#/ui/Field';
import { KeyboardSafeScrollView } from '#/ui/keyboard/KeyboardSafeScrollView';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { space } from '#/ui/theme';
import { Choices } from '../shared/Choices';
import { OutcomeLine, Paragraph } from '../shared/Form';
import { useRecordOwners } from '../shared/recordOwners';
import { Section } from '../shared/Section';
import { NewCodeCard, PendingCodes } from './CodeCards';
import { LABEL_MAX_LENGTH } from './stationCodes';
import { useStationCodes } from './useStationCodes';

type SheetProps = { visible: boolean; onClose: () => void };

export function PrepareClientStationSheet({ visible, onClose }: SheetProps) {
  const t = useTexts();
  return (
    <BottomSheet
      visible={visible}
      title={t('clientStation.prepareTitle')}
      closeLabel={t('common.close')}
      onClose={onClose}
      ignoresTapBeside
      maxHeight="92%"
    >
      {visible && <Preparation onClose={onClose} />}
    </BottomSheet>
  );
}

function Preparation({ onClose }: Pick<SheetProps, 'onClose'>) {
  const t = useTexts();
  const { manageable } = useRecordOwners();
  const { made, pending, busy, outcome, revokeError, create, revoke } = useStationCodes();
  const [label, setLabel] = useState('');
  const [orgId, setOrgId] = useState('');

  return (
    <KeyboardSafeScrollView style={styles.scroll} contentContainerStyle={styles.content}>
      <Paragraph>{t('clientStation.prepareIntro')}</Paragraph>
      {made ? (
        <NewCodeCard made={made} />
      ) : (
        <>
          <Field
            label={t('clientStation.labelLabel')}
            placeholder={t('clientStation.labelPlaceholder')}
            value={label}
            onChangeText={setLabel}
            maxLength={LABEL_MAX_LENGTH}
            editable={!busy}
          />
          {manageable.length > 0 && (
            <Labelled label={t('clientStation.orgLabel')}>
              <Choices
                label={t('clientStation.orgLabel')}
                options={[
                  { value: '', label: t('clientStation.orgPersonal') },
                  ...manageable.map(({ id, name }) => ({ value: id, label: name })),
                ]}
                value={orgId}
                onChange={setOrgId}
                disabled={busy}
              />
            </Labelled>
          )}
          <OutcomeLine outcome={outcome} />
          <PrimaryButton
            icon="key-outline"
            label={t('clientStation.generate')}
            loading={busy}
            onPress={() => create(label, orgId)}
          />
        </>
      )}
      {pending.length > 0 && (
        <Section label={t('clientStation.pendingCodes')}>
          <PendingCodes codes={pending} onRevoke={(id) => void revoke(id)} />
          <ErrorLine text={revokeError && t(revokeError)} />
        </Section>
      )}
      <PrimaryButton variant="ghost" label={t('common.close')} onPress={onClose} />
    </KeyboardSafeScrollView>
  );
}

const styles = StyleSheet.create({
  scroll: { flexGrow: 0, flexShrink: 1 },
  content: { gap: space.lg, paddingHorizontal: space.xl, paddingTop: space.lg },
});
