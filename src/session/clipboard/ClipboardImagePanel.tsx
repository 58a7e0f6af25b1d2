// Offers to keep an image that was copied on the remote computer.
import { useState } from 'react';
import { ActivityIndicator, Image, Pressable, StyleSheet, Text, View } from 'react-native';
import { bytesToBase64 } from '#/common/base64';
import { useTexts } from '#/i18n/i18n';
import { claimsTooMuch } from '#/platform/picture/imageLimit';
import { Icon } from '#/ui/Icon';
import { named } from '#/ui/named';
import { textStartStyle } from '#/ui/rtl';
import { font, space } from '#/ui/theme';
import { sessionColors, sessionRadius } from '../ground/sessionTheme';
import { useClipboardImage } from './useClipboardImage';

/** A larger image would stop the app for a moment, only to be shown at the size of a stamp. */
const MAX_THUMBNAIL_BYTES = 8 * 1024 * 1024;

/**
 * Holds only whether a save is under way; the image itself belongs to useClipboardImage. A save
 * that succeeds takes the image away there, and with it this card, while a failed one leaves the
 * card up for another try.
 */
export function ClipboardImagePanel() {
  const t = useTexts();
  const { png, save, close } = useClipboardImage();
  const [isSaving, setSaving] = useState(false);
  // Must stay below the hooks: they have to run in the same order on every render, with or without
  // an image.
  if (!png) return null;

  // The flag goes up before the first wait and comes down when save is through. Meanwhile both
  // buttons are disabled, so one image can't be exported twice by a second press, nor put away
  // halfway. A newer image that arrives in between takes the place on the card and can be saved
  // afterwards.
  const saveOnce = async () => {
    setSaving(true);
    await save();
    setSaving(false);
  };
  return (
    <View role="group" {...named(t('session.clipImageReceived'))} style={styles.card}>
      <Thumbnail png={png} />
      <View style={styles.side}>
        <Text numberOfLines={2} style={[styles.title, textStartStyle()]}>
          {t('session.clipImageReceived')}
        </Text>
        <View style={styles.buttons}>
          <Pressable
            role="button"
            aria-label={t('session.clipImageSave')}
            aria-busy={isSaving}
            disabled={isSaving}
            onPress={() => void saveOnce()}
            style={({ pressed }) => [styles.button, styles.save, pressed && styles.faded]}
          >
            {isSaving ? (
              <ActivityIndicator size="small" color={sessionColors.onAccent} />
            ) : (
              <>
                <Icon name="download-outline" size={16} color={sessionColors.onAccent} />
                <Text style={styles.buttonText}>{t('session.clipImageSave')}</Text>
              </>
            )}
          </Pressable>
          <Pressable
            role="button"
            disabled={isSaving}
            onPress={close}
            style={({ pressed }) => [styles.button, (pressed || isSaving) && styles.faded]}
          >
            <Text style={styles.buttonText}>{t('session.clipImageClose')}</Text>
          </Pressable>
        </View>
      </View>
    </View>
  );
}

/**
 * Only the preview is limited here. An image that gets the icon instead can still be saved, for
 * save works on the bytes and not on what is drawn.
 */
function Thumbnail({ png }: { png: Uint8Array }) {
  // The length is compared first, as that costs nothing; exactly 8 MiB still passes. It can't
  // settle the matter alone, since a PNG of few bytes may unpack to a huge picture.
  if (png.length > MAX_THUMBNAIL_BYTES || claimsTooMuch(png)) {
    return (
      <View style={[styles.thumbnail, styles.blank]}>
        <Icon name="image-outline" size={28} color={sessionColors.faint} />
      </View>
    );
  }
  // Image takes a URI and not raw bytes. Base64 makes four characters of three bytes, so the
  // largest image allowed here becomes a string of about 11 million characters.
  const uri = `data:image/png;base64,${bytesToBase64(png)}`;
  return <Image source={{ uri }} resizeMode="contain" style={styles.thumbnail} />;
}

/**
 * The blank thumbnail is laid over the style of the real one and so keeps its 56 by 56: the text
 * beside it stands in the same place either way. Buttons wrap onto a second row when translated
 * labels are too long for one.
 */
const styles = StyleSheet.create({
  card: {
    width: 360,
    maxWidth: '100%',
    marginBottom: space.sm,
    flexDirection: 'row',
    gap: space.md,
    padding: space.md,
    borderRadius: sessionRadius.panel,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: sessionColors.border,
    backgroundColor: sessionColors.sheet,
  },
  thumbnail: { width: 56, height: 56, borderRadius: sessionRadius.button },
  blank: { alignItems: 'center', justifyContent: 'center', backgroundColor: sessionColors.raised },
  side: { flex: 1, gap: space.sm },
  title: { color: sessionColors.text, fontSize: font.label, fontWeight: '600' },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  button: {
    minWidth: 84,
    minHeight: 36,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.xs + 2,
    paddingHorizontal: space.md,
    borderRadius: sessionRadius.button,
    backgroundColor: sessionColors.raised,
  },
  save: { backgroundColor: sessionColors.accent },
  buttonText: { color: sessionColors.text, fontSize: font.label, fontWeight: '600' },
  faded: { opacity: 0.5 },
});
