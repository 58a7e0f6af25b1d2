// The sheet in which one record of a list is written or read. Nothing closes it while it is saved.
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { type TextKey, useTexts } from '#/i18n/i18n';
import { BottomSheet } from '#/ui/BottomSheet';
import { ButtonPair, IN_PAIR } from '#/ui/ButtonPair';
import { ErrorLine } from '#/ui/ErrorLine';
import { Labelled } from '#/ui/Field';
import { KeyboardSafeScrollView } from '#/ui/keyboard/KeyboardSafeScrollView';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { space } from '#/ui/theme';
import { Choices } from './Choices';
import { OutcomeLine } from './Form';
import type { Organization } from './recordOwners';
import { RECORD_TEXTS, type RecordKind } from './recordTexts';
import type { Fields } from './UnsentEdits';
import type { RecordForm } from './useRecords';

type FormSheetProps<Stored, Filled extends Fields> = {
  form: RecordForm<Stored, Filled>;
  title: TextKey;
  saveLabel: TextKey;
  canSave: boolean;
  /** What has to change before it can be saved. It stays in sight wherever the form is scrolled to. */
  fault?: string | undefined;
  readOnly?: boolean;
  children: ReactNode;
};

export function FormSheet<Stored, Filled extends Fields>({
  form,
  title,
  saveLabel,
  canSave,
  fault,
  readOnly = false,
  children,
}: FormSheetProps<Stored, Filled>) {
  const t = useTexts();
  return (
    <BottomSheet
      visible={form.draft !== null}
      title={t(title)}
      onClose={form.close}
      closeLabel={t('common.close')}
      ignoresTapBeside={!readOnly}
      maxHeight="92%"
    >
      <KeyboardSafeScrollView style={styles.scroll} contentContainerStyle={styles.fields}>
        {children}
      </KeyboardSafeScrollView>
      <View style={styles.foot}>
        {fault ? <ErrorLine text={fault} /> : <OutcomeLine outcome={form.outcome} />}
        <ButtonPair>
          <PrimaryButton
            variant="ghost"
            label={t(readOnly ? 'common.close' : 'common.cancel')}
            disabled={form.saving}
            onPress={readOnly ? form.close : form.cancel}
            style={IN_PAIR}
          />
          {!readOnly && (
            <PrimaryButton
              label={t(saveLabel)}
              disabled={!canSave || fault !== undefined}
              loading={form.saving}
              onPress={form.save}
              style={IN_PAIR}
            />
          )}
        </ButtonPair>
      </View>
    </BottomSheet>
  );
}

type VisibilityProps = {
  kind: RecordKind;
  organizations: readonly Organization[];
  /** The empty text stands for a personal record. */
  orgId: string;
  onChange: (orgId: string) => void;
  disabled: boolean;
};

/** Whom a record is shared with; nothing shows where there is nobody to share it with. */
export function Visibility({ kind, organizations, orgId, ...choices }: VisibilityProps) {
  const t = useTexts();
  if (organizations.length === 0) return null;
  const texts = RECORD_TEXTS[kind];
  const options = [
    { value: '', label: t(texts.orgPersonal) },
    ...organizations.map(({ id, name }) => ({
      value: id,
      label: t(texts.orgShared, { name }),
    })),
  ];
  return (
    <Labelled label={t(texts.orgLabel)} hint={t(texts.orgHint)}>
      <Choices stacked label={t(texts.orgLabel)} options={options} value={orgId} {...choices} />
    </Labelled>
  );
}

const styles = StyleSheet.create({
  scroll: { flexGrow: 0, flexShrink: 1 },
  fields: { gap: space.md, paddingHorizontal: space.xl, paddingVertical: space.lg },
  foot: { gap: space.sm, paddingHorizontal: space.xl, paddingTop: space.sm },
});
