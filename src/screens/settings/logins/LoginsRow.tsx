// The devices on which the account is signed in, in a sheet; each can be signed out from here.
import { ActivityIndicator, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { BottomSheet } from '#/ui/BottomSheet';
import { LoadErrorBanner } from '#/ui/LoadErrorBanner';
import { Row } from '#/ui/Row';
import { font, space, useColors } from '#/ui/theme';
import { useListCap } from '../../shared/Section';
import { LoginItem } from './LoginItem';
import { sortSessionsForDisplay } from './loginOrder';
import { type Logins, useLogins } from './useLogins';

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
      <BottomSheet visible={list.isOpen} title={t('sessions.modalTitle')} onClose={list.close}>
        <LoginList list={list} />
      </BottomSheet>
    </>
  );
}

function LoginList({ list }: { list: Logins }) {
  const t = useTexts();
  const { accent, subtext } = useColors();
  const cap = useListCap();

  if (list.state === 'loading') {
    return (
      <ActivityIndicator color={accent} aria-label={t('common.loading')} style={styles.instead} />
    );
  }
  if (list.state === 'failed') {
    return (
      <View style={styles.instead}>
        <LoadErrorBanner text={t('sessions.loadError')} onRetry={list.open} />
      </View>
    );
  }
  if (list.logins.length === 0) {
    return (
      <Text style={[styles.instead, styles.empty, { color: subtext }]}>{t('sessions.empty')}</Text>
    );
  }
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

const styles = StyleSheet.create({
  instead: { margin: space.xl },
  empty: { fontSize: font.body, textAlign: 'center' },
});
