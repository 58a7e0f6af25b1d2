// The form of one contact: new, to be edited, or only to be read.
import { useTexts } from '#/i18n/i18n';
import { Field } from '#/ui/Field';
import { leftToRight } from '#/ui/rtl';
import { VERBATIM } from '../shared/Form';
import { FormSheet, Visibility } from '../shared/FormSheet';
import { canManage, type RecordOwners } from '../shared/recordOwners';
import type { RecordForm } from '../shared/useRecords';
import { type ContactFields, formOfContact, NEW_CONTACT } from './contactForm';
import { isValidMachineId } from './contactRules';
import type { Contact } from './contactsApi';

type ContactSheetProps = { form: RecordForm<Contact, ContactFields>; owners: RecordOwners };

export function ContactSheet({ form, owners: { manageable, names } }: ContactSheetProps) {
  const t = useTexts();
  const { record, fields } = form.draft ?? NEW_CONTACT;
  const sharedWith = record?.organizationId ?? null;
  const readOnly = !canManage(sharedWith, manageable);
  // What somebody typed who may only read it now is no part of the contact.
  const { name, machineId, email, phone, orgId } =
    readOnly && record ? formOfContact(record).fields : fields;
  const editable = !readOnly && !form.saving;
  const title = record ? 'contacts.formTitleEdit' : 'contacts.formTitleAdd';
  const organizations = readOnly
    ? [
        ...manageable,
        { id: sharedWith ?? '', name: names.get(sharedWith ?? '') ?? t('contacts.sharedBadge') },
      ]
    : manageable;
  // An example in a field that can't be filled would pass for the contact's own.
  const example = (text: string) => (readOnly ? undefined : text);

  return (
    <FormSheet
      form={form}
      title={readOnly ? 'contacts.viewTitle' : title}
      saveLabel="contacts.save"
      canSave={name.trim() !== '' && isValidMachineId(machineId)}
      readOnly={readOnly}
    >
      <Field
        label={t('contacts.nameLabel')}
        placeholder={example(t('contacts.namePlaceholder'))}
        value={name}
        onChangeText={(text) => form.edit({ name: text })}
        maxLength={100}
        autoCapitalize="words"
        editable={editable}
      />
      {/* It has no `maxLength`: that would cut a pasted "123 456 789" before its blanks are gone. */}
      <Field
        label={t('contacts.deviceIdLabel')}
        hint={t('contacts.deviceIdHint')}
        placeholder={example('123456789')}
        value={machineId}
        onChangeText={(text) => form.edit({ machineId: text.replace(/\D/g, '').slice(0, 9) })}
        inputMode="numeric"
        editable={editable}
      />
      <Field
        {...VERBATIM}
        label={t('contacts.emailLabel')}
        placeholder={example('name@example.com')}
        value={email}
        onChangeText={(text) => form.edit({ email: text })}
        inputMode="email"
        editable={editable}
      />
      <Field
        label={t('contacts.phoneLabel')}
        placeholder={example(leftToRight('+1 555 000 0000'))}
        value={phone}
        onChangeText={(text) => form.edit({ phone: text })}
        inputMode="tel"
        editable={editable}
      />
      <Visibility
        kind="contacts"
        organizations={organizations}
        orgId={orgId}
        onChange={(chosen) => form.edit({ orgId: chosen })}
        disabled={!editable}
      />
    </FormSheet>
  );
}
