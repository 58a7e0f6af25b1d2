// The address book: the people whom the user helps, each one tap from a session.
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { useAuth } from '#/auth/AuthProvider';
import { useTexts } from '#/i18n/i18n';
import type { SessionRouteParams } from '#/session/ground/SessionRouteParams';
import { IconButton } from '#/ui/IconButton';
import { KeyboardSafeView } from '#/ui/keyboard/KeyboardSafeView';
import { ScreenHeader } from '#/ui/ScreenHeader';
import { useColors } from '#/ui/theme';
import { ListPage } from '../shared/ListPage';
import { useRecordOwners } from '../shared/recordOwners';
import { SearchField } from '../shared/SearchField';
import { without } from '../shared/useLoadedList';
import { useOwnClientId } from '../shared/useOwnClientId';
import { useRecords } from '../shared/useRecords';
import { type ContactHands, ContactRow } from './ContactRow';
import { ContactSheet } from './ContactSheet';
import { CONTACTS, formOfContact, NEW_CONTACT } from './contactForm';
import { searchContacts } from './contactRules';
import { apiDeleteContact, apiToggleFavorite } from './contactsApi';

type ContactsScreenProps = {
  onBack: () => void;
  onConnect: (params: SessionRouteParams) => void;
  /** Takes the client ID of the device whose history is to show. */
  onShowInterventions: (clientId: string) => void;
};

export function ContactsScreen({ onBack, onConnect, onShowInterventions }: ContactsScreenProps) {
  const t = useTexts();
  const { accent } = useColors();
  const { accessToken } = useAuth();
  const ownId = useOwnClientId();
  const owners = useRecordOwners();
  const [search, setSearch] = useState('');
  const { list, form, open, remove, retry } = useRecords('contacts', CONTACTS);
  const { change } = list;

  const hands: ContactHands = {
    connect: accessToken
      ? ({ machineId }) => onConnect({ hostId: machineId, jwtToken: accessToken })
      : null,
    toggleFavorite: ({ id, isFavorite }) =>
      void change(
        (all) => all.map((one) => (one.id === id ? { ...one, isFavorite: !isFavorite } : one)),
        () => apiToggleFavorite(id),
        { load: 'inPlace' },
      ),
    showHistory: ({ machineId }) => onShowInterventions(machineId),
    edit: (contact) => open(formOfContact(contact)),
    remove: (contact) =>
      void remove({ name: contact.name }, without(contact), () => apiDeleteContact(contact.id)),
  };

  return (
    <KeyboardSafeView style={styles.screen}>
      <ScreenHeader title={t('contacts.title')} onBack={onBack}>
        <IconButton
          tinted
          name="add"
          color={accent}
          accessibilityLabel={t('contacts.add')}
          onPress={() => open(NEW_CONTACT)}
        />
      </ScreenHeader>
      <ListPage
        above={
          <SearchField
            placeholder={t('contacts.searchPlaceholder')}
            text={search}
            onChange={setSearch}
          />
        }
        state={list}
        onRetry={retry}
        items={searchContacts(list.items, search)}
        arrangement={search ? 'found' : 'all'}
        keyOf={({ id }) => id}
        usualHeight={74}
        draw={(contact) => (
          <ContactRow
            contact={contact}
            isOwn={contact.machineId === ownId}
            owners={owners}
            hands={hands}
          />
        )}
        empty={{ icon: 'people-outline', text: 'contacts.empty' }}
      />
      <ContactSheet form={form} owners={owners} />
    </KeyboardSafeView>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1 } });
