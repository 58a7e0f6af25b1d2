// One contact: a tap connects to their device.
import { memo } from 'react';
import { Pressable, StyleSheet } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { described } from '#/ui/described';
import { IconButton } from '#/ui/IconButton';
import { space, useColors } from '#/ui/theme';
import { Badge, BadgeLine, Detail, RecordRow } from '../shared/RecordRow';
import { RowButton } from '../shared/RowButton';
import type { RecordOwners } from '../shared/recordOwners';
import { contactRowActions, isValidMachineId } from './contactRules';
import type { Contact } from './contactsApi';

export type ContactHands = {
  /** Null while nobody could be let in. */
  connect: ((contact: Contact) => void) | null;
  toggleFavorite: (contact: Contact) => void;
  showHistory: (contact: Contact) => void;
  /** Opens its form, in which not everybody may change it. */
  edit: (contact: Contact) => void;
  remove: (contact: Contact) => void;
};

type ContactRowProps = {
  contact: Contact;
  /** The contact's device is this one. */
  isOwn: boolean;
  owners: RecordOwners;
  hands: ContactHands;
};

export const ContactRow = memo(function ContactRow({
  contact,
  isOwn,
  owners,
  hands,
}: ContactRowProps) {
  const t = useTexts();
  const { warning, subtext } = useColors();
  const { name, machineId, email, organizationId, isFavorite } = contact;
  const isValid = isValidMachineId(machineId);
  const may = contactRowActions(organizationId, owners.manageable);
  const details = [machineId, isOwn && t('devices.thisDevice'), email].filter(Boolean).join(' · ');
  return (
    <RecordRow
      label={name}
      start={
        <IconButton
          name={isFavorite ? 'star' : 'star-outline'}
          size={20}
          color={isFavorite ? warning : subtext}
          accessibilityLabel={t(isFavorite ? 'contacts.favoriteRemove' : 'contacts.favoriteAdd')}
          about={name}
          onPress={() => hands.toggleFavorite(contact)}
        />
      }
      buttons={
        <>
          {isValid && (
            <RowButton
              about={name}
              icon="time-outline"
              label={t('interventions.button')}
              onPress={() => hands.showHistory(contact)}
            />
          )}
          {may.edit && (
            <RowButton
              about={name}
              icon="create-outline"
              label={t('contacts.edit')}
              onPress={() => hands.edit(contact)}
            />
          )}
          {may.remove && (
            <RowButton
              about={name}
              icon="trash-outline"
              label={t('contacts.delete')}
              onPress={() => hands.remove(contact)}
            />
          )}
          {may.view && (
            <RowButton
              about={name}
              icon="eye-outline"
              label={t('contacts.view')}
              onPress={() => hands.edit(contact)}
            />
          )}
        </>
      }
      head={
        <Pressable
          role="button"
          aria-label={t('contacts.connect')}
          {...described(name, details)}
          disabled={!isValid || isOwn || !hands.connect}
          hitSlop={{ top: space.xs, bottom: space.xs }}
          onPress={() => hands.connect?.(contact)}
          style={({ pressed }) => [styles.main, pressed && styles.pressed]}
        >
          <BadgeLine title={name}>
            {organizationId !== null && (
              <Badge
                icon="people-outline"
                text={owners.names.get(organizationId) ?? t('contacts.sharedBadge')}
              />
            )}
          </BadgeLine>
          <Detail numberOfLines={1}>{details}</Detail>
        </Pressable>
      }
    />
  );
});

const styles = StyleSheet.create({ main: { gap: 3 }, pressed: { opacity: 0.6 } });
