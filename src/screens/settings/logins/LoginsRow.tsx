// The devices on which the account is signed in, in a sheet; each can be signed out from here.
import { ScrollView, StyleSheet, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { BottomSheet } from '#/ui/BottomSheet';
import { LoadErrorBanner } from '#/ui/LoadErrorBanner';
import { Placeholder } from '#/ui/Placeholder';
import { Row } from '#/ui/Row';
import { space } from '#/ui/theme';
import { useListCap } from '../../shared/Section';
import { LoginItem } from './LoginItem';
import { sortSessionsForDisplay } from './loginOrder';
import { type Logins, useLogins } from './useLogins';

/**
 * The hook lives beside the row and not inside the sheet, because the row's press has to start the
 * load as well as show the sheet.
 */
export function LoginsRow() {
  const t = useTexts();
  const list = useLogins();
  return (
    <>
      <Row
        first
        icon="phone-portrait-outline"
        label={t('sessions.rowLabel')}
        sublabel={t('sessions.rowSub')}
        onPress={list.open}
      />
      <BottomSheet
        visible={list.isOpen}
        title={t('sessions.modalTitle')}
        closeLabel={t('common.close')}
        onClose={list.close}
      >
        <LoginList list={list} />
      </BottomSheet>
    </>
  );
}

/**
 * Shows one of four things: loading, failure, emptiness or the rows. Both hooks stand above the
 * early returns, as React needs them called in the same order on every render.
 */
function LoginList({ list }: { list: Logins }) {
  const t = useTexts();
  const cap = useListCap();

  if (list.state === 'loading') return <Placeholder busy text={t('common.loading')} />;
  // A retry is the same call as opening the sheet, so it goes through the loading state again.
  if (list.state === 'failed') {
    return (
      <View style={styles.failure}>
        <LoadErrorBanner text={t('sessions.loadError')} onRetry={list.open} />
      </View>
    );
  }
  if (list.logins.length === 0) {
    return <Placeholder icon="phone-portrait-outline" text={t('sessions.empty')} />;
  }
  // Unnamed logins are sorted under the very text that LoginItem shows for them. The first flag
  // comes from the place after sorting, so the top row is the one without a line. A single
  // confirmingId means one question at a time, while several logins may be ending at once.
  return (
    <ScrollView role="list" keyboardShouldPersistTaps="handled" style={cap}>
      {sortSessionsForDisplay(list.logins, t('sessions.unknownDevice')).map((login, place) => (
        <LoginItem
          key={login.id}
          login={login}
          first={place === 0}
          isConfirming={list.confirmingId === login.id}
          isRevoking={list.revokingIds.includes(login.id)}
          onAsk={() => list.askToRevoke(login.id)}
          onCancel={() => list.askToRevoke(null)}
          onRevoke={() => list.revoke(login)}
        />
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({ failure: { margin: space.xl } });
