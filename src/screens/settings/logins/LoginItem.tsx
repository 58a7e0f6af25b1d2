// One login of the account, and the question that comes before its end.
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import type { AuthSession } from '#/api/account';
import { formatDateTime } from '#/i18n/dates';
import { useLanguage, useTexts } from '#/i18n/i18n';
import { LinkButton } from '#/ui/LinkButton';
import { live } from '#/ui/live';
import { textStartStyle } from '#/ui/rtl';
import { useSecondTapShield } from '#/ui/SecondTapShield';
import { font, radius, space, useColors } from '#/ui/theme';

/**
 * Whether this row asks or is being ended is decided by the owner of the list. The row keeps no
 * state of its own and only reports presses through the three callbacks.
 */
type LoginItemProps = {
  login: AuthSession;
  first: boolean;
  isConfirming: boolean;
  isRevoking: boolean;
  onAsk: () => void;
  onCancel: () => void;
  onRevoke: () => void;
};

/**
 * Ending a login takes two presses of the same button: the first calls onAsk, and once
 * isConfirming has come back as true the next calls onRevoke. The rest parameter gathers the
 * callbacks under one name.
 */
export function LoginItem({ login, first, isConfirming, isRevoking, ...on }: LoginItemProps) {
  const t = useTexts();
  const colors = useColors();
  // A login without a time of last use shows the time it was created, under the same "last used"
  // text.
  const date = formatDateTime(login.lastUsedAt ?? login.createdAt, useLanguage());
  // The button that ends the login comes to lie where the one that asks was.
  useSecondTapShield(isConfirming);
  // While the login is being ended a spinner replaces the button, so the request cannot be sent
  // twice from this row.
  return (
    <View
      role="listitem"
      style={[styles.item, !first && [styles.line, { borderTopColor: colors.border }]]}
    >
      <View style={styles.row}>
        <Text numberOfLines={1} style={[styles.label, { color: colors.text }]}>
          {login.deviceLabel ?? t('sessions.unknownDevice')}
        </Text>
        {login.isCurrent && (
          <Text
            style={[styles.badge, { color: colors.accent, backgroundColor: colors.accentSoft }]}
          >
            {t('sessions.currentBadge')}
          </Text>
        )}
      </View>
      <Text style={[styles.date, textStartStyle(), { color: colors.subtext }]}>
        {t('sessions.lastUsed', { date })}
      </Text>
      <View style={[styles.row, styles.actions]}>
        {isConfirming && (
          <>
            <Text
              {...live('alert')}
              style={[styles.question, textStartStyle(), { color: colors.error }]}
            >
              {t('sessions.revokeConfirm')}
            </Text>
            <LinkButton label={t('common.cancel')} onPress={on.onCancel} />
          </>
        )}
        {isRevoking ? (
          <ActivityIndicator color={colors.error} aria-label={t('common.loading')} />
        ) : (
          <LinkButton
            danger
            label={t('sessions.revoke')}
            onPress={isConfirming ? on.onRevoke : on.onAsk}
          />
        )}
      </View>
    </View>
  );
}

/**
 * In the list of styles actions comes after row, so its gap of 0 wins. Its minimum height keeps
 * the line from collapsing when the spinner takes the button's place. The question fills the free
 * width and leaves the buttons at the end; the label may shrink, so a long device name is cut
 * before it pushes the badge out.
 */
const styles = StyleSheet.create({
  item: { gap: 2, marginHorizontal: space.xl, paddingTop: space.md },
  line: { borderTopWidth: StyleSheet.hairlineWidth },
  row: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  actions: { minHeight: 40, justifyContent: 'flex-end', gap: 0 },
  label: { flexShrink: 1, fontSize: font.body, fontWeight: '600' },
  badge: {
    paddingHorizontal: space.sm,
    paddingVertical: 2,
    borderRadius: radius.pill,
    fontSize: font.micro,
    fontWeight: '700',
  },
  date: { fontSize: font.caption, lineHeight: 16 },
  question: { flex: 1, fontSize: font.label },
});
