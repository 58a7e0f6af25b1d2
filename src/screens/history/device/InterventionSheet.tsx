// The form of one intervention. Whom it is shared with is decided once, when it is made.
import { StyleSheet } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { Field, Labelled } from '#/ui/Field';
import { Choices } from '../../shared/Choices';
import { FormSheet, Visibility } from '../../shared/FormSheet';
import type { Organization } from '../../shared/recordOwners';
import type { RecordForm } from '../../shared/useRecords';
import type { Intervention } from '../historyApi';
import { type InterventionFields, NEW_INTERVENTION, NOTES_MAX_LENGTH } from './interventionForm';
import { INTERVENTION_CATEGORIES } from './timeline';

type InterventionSheetProps = {
  form: RecordForm<Intervention, InterventionFields>;
  manageable: readonly Organization[];
};

export function InterventionSheet({ form, manageable }: InterventionSheetProps) {
  const t = useTexts();
  const { edit, saving } = form;
  const { record, fields } = form.draft ?? NEW_INTERVENTION;
  const isNew = record === null;
  const { length } = fields.notes.trim();
  return (
    <FormSheet
      form={form}
      title={isNew ? 'interventions.formTitleAdd' : 'interventions.formTitleEdit'}
      saveLabel="common.save"
      canSave={fields.title.trim() !== ''}
      fault={
        length > NOTES_MAX_LENGTH
          ? `${t('session.clipboard.tooLong')} (${length} / ${NOTES_MAX_LENGTH})`
          : undefined
      }
    >
      <Field
        label={t('interventions.titleLabel')}
        placeholder={t('interventions.titlePlaceholder')}
        value={fields.title}
        onChangeText={(title) => edit({ title })}
        maxLength={200}
        editable={!saving}
      />
      <Labelled label={t('interventions.categoryLabel')}>
        <Choices
          label={t('interventions.categoryLabel')}
          options={INTERVENTION_CATEGORIES.map(({ value, label }) => ({ value, label: t(label) }))}
          value={fields.category}
          onChange={(category) => edit({ category })}
          disabled={saving}
        />
      </Labelled>
      <Field
        label={t('interventions.durationLabel')}
        placeholder="30"
        value={fields.durationMin}
        onChangeText={(text) => edit({ durationMin: text.replace(/\D/g, '').slice(0, 5) })}
        inputMode="numeric"
        editable={!saving}
      />
      {/* A `maxLength` would cut the end of a pasted summary without a word. */}
      <Field
        multiline
        label={t('interventions.notesLabel')}
        value={fields.notes}
        onChangeText={(notes) => edit({ notes })}
        editable={!saving}
        inputStyle={styles.notes}
      />
      {isNew && (
        <Visibility
          kind="interventions"
          organizations={manageable}
          orgId={fields.orgId}
          onChange={(orgId) => edit({ orgId })}
          disabled={saving}
        />
      )}
    </FormSheet>
  );
}

const styles = StyleSheet.create({
  notes: { minHeight: 96, maxHeight: 160, textAlignVertical: 'top' },
});
