// The sheet in which the user asks the support assistant, or for a person. The talk and the draft last
// as long as the panel is mounted.
import { useRef, useState } from 'react';
import {
  ActivityIndicator,
  ScrollView,
  type ScrollViewInstance,
  StyleSheet,
  Text,
  useWindowDimensions,
  View,
} from 'react-native';
import { SUPPORT_EMAIL } from '#/build/endpoints';
import { type TextKey, useTexts } from '#/i18n/i18n';
import { openLink } from '#/platform/device/links';
import { BottomSheet } from '#/ui/BottomSheet';
import { Bubble } from '#/ui/Bubble';
import { Composer } from '#/ui/Composer';
import { Icon } from '#/ui/Icon';
import { LinkButton } from '#/ui/LinkButton';
import { live } from '#/ui/live';
import { Placeholder } from '#/ui/Placeholder';
import { textEndStyle, textStartStyle } from '#/ui/rtl';
import { font, radius, space, useColors } from '#/ui/theme';
import { useSupportChat } from './useSupportChat';

/** Of the line with the e-mail address, in small letters. */
const MAIL_WIDTH = 150;

export function SupportPanel({ visible, onClose }: { visible: boolean; onClose: () => void }) {
  const t = useTexts();
  const colors = useColors();
  const { talk, busy, error, ask, forgetError } = useSupportChat();
  const [draft, setDraft] = useState('');
  const list = useRef<ScrollViewInstance>(null);
  const { fontScale } = useWindowDimensions();

  return (
    <BottomSheet
      visible={visible}
      icon="help-circle-outline"
      title={t('support.title')}
      subtitle={t('support.subtitle')}
      closeLabel={t('common.close')}
      onClose={() => {
        forgetError();
        onClose();
      }}
      height="88%"
    >
      {talk.length === 0 ? (
        <Placeholder icon="chatbubbles-outline" text={t('support.empty')} />
      ) : (
        <ScrollView
          ref={list}
          keyboardShouldPersistTaps="handled"
          onContentSizeChange={() => list.current?.scrollToEnd({ animated: true })}
          onLayout={() => list.current?.scrollToEnd({ animated: false })}
          contentContainerStyle={styles.talk}
        >
          {talk.map(({ number, role, content }) => (
            <Bubble
              key={number}
              text={content}
              isMine={role === 'user'}
              isLatest={number === talk.at(-1)?.number}
            />
          ))}
          {busy && (
            <View {...live('status')} style={styles.thinking}>
              <ActivityIndicator size="small" color={colors.accent} />
              <Text style={[styles.small, { color: colors.subtext }]}>{t('support.thinking')}</Text>
            </View>
          )}
        </ScrollView>
      )}
      {error && <ErrorBox error={error} />}
      <Composer
        placeholder={t('support.placeholder')}
        sendLabel={t('support.send')}
        maxLength={4000}
        text={draft}
        onChange={setDraft}
        editable={!busy}
        running={busy}
        canSend={!busy && draft.trim() !== ''}
        onSend={() => {
          ask(draft);
          setDraft('');
        }}
      />
      <View style={styles.foot}>
        <LinkButton
          icon="person-outline"
          label={t('support.escalate')}
          disabled={busy}
          onPress={() => ask(t('support.escalatePrompt'))}
          style={styles.escalate}
        />
        <Text
          selectable
          style={[
            styles.small,
            styles.mail,
            textEndStyle(),
            { flexBasis: MAIL_WIDTH * fontScale, color: colors.subtext },
          ]}
        >
          {t('support.mailFallback', { email: SUPPORT_EMAIL })}
        </Text>
      </View>
    </BottomSheet>
  );
}

function ErrorBox({ error }: { error: TextKey }) {
  const t = useTexts();
  const colors = useColors();
  // On a phone without a mail app the address still stands there to be read.
  const write = () => void openLink(`mailto:${SUPPORT_EMAIL}`).catch(() => undefined);
  return (
    <View {...live('alert')} style={[styles.error, { backgroundColor: colors.errorSoft }]}>
      <Icon name="alert-circle" size={18} color={colors.error} />
      <Text style={[styles.errorText, textStartStyle(), { color: colors.error }]}>
        {t(error)}
        {error === 'support.errorQuota' && (
          <>
            {' '}
            <Text role="link" onPress={write} style={styles.link}>
              {SUPPORT_EMAIL}
            </Text>
          </>
        )}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  talk: { gap: space.sm, padding: space.lg },
  thinking: { flexDirection: 'row', alignItems: 'center', gap: space.sm, padding: space.xs },
  small: { fontSize: font.caption, lineHeight: 16 },
  error: {
    flexDirection: 'row',
    gap: space.sm,
    marginHorizontal: space.md,
    marginBottom: space.sm,
    padding: space.md,
    borderRadius: radius.md,
  },
  errorText: { flex: 1, fontSize: font.label, lineHeight: 18 },
  link: { fontWeight: '700', textDecorationLine: 'underline' },
  foot: {
    flexDirection: 'row',
    // Large letters put the address in a line of its own.
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: space.xs,
    paddingStart: space.sm,
    paddingEnd: space.md,
    paddingTop: space.xs,
  },
  escalate: { maxWidth: '50%' },
  mail: { flexGrow: 1, flexShrink: 1 },
});
