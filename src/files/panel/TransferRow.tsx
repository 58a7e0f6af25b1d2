// One transfer: how far it is, how it fares, and at the end where the file went or why it did not.
import { StyleSheet, Text, View } from 'react-native';
import { type TextKey, type Translate, useLanguage, useTexts } from '#/i18n/i18n';
import { Icon } from '#/ui/Icon';
import { IconButton } from '#/ui/IconButton';
import { live } from '#/ui/live';
import { leftToRight, textStartStyle } from '#/ui/rtl';
import { font, radius, space, useColors } from '#/ui/theme';
import { describeSavedLocation } from '../phone/receivedFiles';
import { displayPath } from './panelPaths';
import type { TransferLine } from './TransferList';
import {
  etaLabel,
  etaParts,
  formatSize,
  formatSpeed,
  joinSpeedAndEta,
  percentOf,
  remainingSeconds,
} from './transferFigures';
import { peutEtreRetire } from './transferHistory';

/**
 * Draws one transfer line as a card, working out texts, colour and bar width from the line at each
 * render and keeping no state of its own. Flags such as `paused` and `resumePending` are laid over
 * the status, so an active line can read as paused or resuming. The detail text has one slot that
 * several facts compete for: a resume hint, an error, the pace or the saved place. Removing and
 * sharing are handed to the caller.
 */
const AMBER = '#f59e0b';
/**
 * Has one entry for each status. Paused, resuming and pausing are flags beside the status, so
 * their texts are chosen in `statusText` before this table is consulted.
 */
const STATUSES = {
  active: { text: 'files.statusActive', color: '#3b82f6' },
  completed: { text: 'files.statusCompleted', color: '#22c55e' },
  failed: { text: 'files.statusFailed', color: '#ef4444' },
  cancelled: { text: 'files.statusCancelled', color: AMBER },
} as const;

const SAVED_PLACES = {
  gallery: 'files.savedGallery',
  downloads: 'files.savedDownloads',
  app: 'files.savedInApp',
} as const;

function statusText(line: TransferLine): TextKey {
  // The order decides when several flags are set: a line both `paused` and `resumePending` reads
  // as paused, though its colour is still the amber of a pending resume.
  if (line.paused) return 'files.statusPaused';
  if (line.resumePending) return 'files.statusResuming';
  return line.pausePending ? 'files.statusPausing' : STATUSES[line.status].text;
}

/** The texts of the two folders speak of this phone's; of another phone's, the path is shown. */
function savedPlaceOf({ direction, savedPath = '' }: TransferLine, t: Translate): string {
  const place = describeSavedLocation(savedPath);
  // A download may name any of the places, an upload only the gallery. An upload whose path is
  // described as `downloads` therefore shows that path instead.
  if (place && (direction === 'download' || place === 'gallery')) return t(SAVED_PLACES[place]);
  return displayPath(savedPath);
}

function detailOf(line: TransferLine, t: Translate, language: string): string {
  const { speed = null } = line;
  // A pending resume returns here, so an error or a saved path on the same line is not shown
  // meanwhile.
  if (line.resumePending) {
    // What its user has paused waits for them, not for the connection.
    if (line.paused) return '';
    return t(line.direction === 'upload' ? 'files.resumeHintUpload' : 'files.resumeHint');
  }
  // The time left rests on the measured speed: 595 bytes to go at 10 bytes a second are 59.5
  // seconds, which read "~1 min left".
  const eta = etaLabel(etaParts(remainingSeconds(line.bytesTransferred, line.totalBytes, speed)));
  const speedText = formatSpeed(speed, language);
  // Either part may be missing, and `&&` passes the missing value on instead of formatting it. The
  // speed is wrapped on its own so that its figures keep their order within right-to-left text.
  const pace = joinSpeedAndEta(speedText && leftToRight(speedText), eta && t(eta.key, eta.params));
  // The first text that is not empty wins: an error hides the pace, and the saved place appears
  // only once neither is there.
  return line.error || pace || savedPlaceOf(line, t);
}

function countOf(line: TransferLine, language: string): string {
  // A null percentage leaves out the whole last part, dot included. In English, 999 of 1000 bytes
  // begin with "999 o / 1 Ko".
  const percent = percentOf(line);
  const sizes = [line.bytesTransferred, line.totalBytes].map((size) => formatSize(size, language));
  return leftToRight(sizes.join(' / ') + (percent === null ? '' : ` · ${percent} %`));
}

/**
 * `onRemove` receives the line's id and `onShare` its saved path.
 */
type TransferRowProps = {
  line: TransferLine;
  onRemove: (id: string) => void;
  onShare: (uri: string) => void;
};

export function TransferRow({ line, onRemove, onShare }: TransferRowProps) {
  const t = useTexts();
  const colors = useColors();
  const language = useLanguage();
  // As a constant, `savedPath` stays narrowed to a string inside the share button's `onPress`,
  // after the check in front of it.
  const { bytesTransferred, totalBytes, savedPath } = line;
  const isDownload = line.direction === 'download';
  const color = line.resumePending ? AMBER : STATUSES[line.status].color;
  // A total of 0 gives an empty bar instead of a division by zero, and a count beyond the total
  // stops at full: 2000 of 1000 bytes would be 200, and becomes 100.
  const share = totalBytes > 0 ? Math.min((bytesTransferred / totalBytes) * 100, 100) : 0;
  const detail = detailOf(line, t, language);
  const quiet = [styles.small, textStartStyle(), { color: colors.subtext }];
  return (
    <View style={[styles.card, { backgroundColor: colors.inputBg, borderColor: colors.border }]}>
      <View style={styles.head}>
        <Icon
          name={isDownload ? 'arrow-down-circle-outline' : 'arrow-up-circle-outline'}
          size={24}
          color={color}
        />
        <View style={styles.fill}>
          <Text
            numberOfLines={1}
            ellipsizeMode="middle"
            style={[styles.name, textStartStyle(), { color: colors.text }]}
          >
            {line.filename}
          </Text>
          <Text style={quiet}>{countOf(line, language)}</Text>
        </View>
        {/* No other app can look into this one's folder. */}
        {isDownload && savedPath && describeSavedLocation(savedPath) === 'app' && (
          <IconButton
            name="share-social-outline"
            size={20}
            color={colors.accent}
            accessibilityLabel={t('sessionSummary.share')}
            about={line.filename}
            onPress={() => onShare(savedPath)}
          />
        )}
        {peutEtreRetire(line) && (
          <IconButton
            name="close"
            size={18}
            accessibilityLabel={t('files.removeFromList')}
            about={line.filename}
            onPress={() => onRemove(line.id)}
          />
        )}
      </View>
      <View
        role="progressbar"
        aria-label={line.filename}
        aria-valuemin={0}
        aria-valuemax={100}
        aria-valuenow={percentOf(line) ?? undefined}
        style={[styles.track, { backgroundColor: colors.border }]}
      >
        <View style={[styles.bar, { width: `${share}%`, backgroundColor: color }]} />
      </View>
      <View style={styles.foot}>
        <Text numberOfLines={4} style={[quiet, styles.fill]}>
          {detail}
        </Text>
        <Text {...live('status')} style={[styles.small, styles.status, { color }]}>
          {t(statusText(line))}
        </Text>
      </View>
    </View>
  );
}

/**
 * `fill` takes the width left in its row and may shrink below its text, so a long file name is cut
 * rather than pushing the buttons out. Tabular figures keep the counts steady while their digits
 * change.
 */
const styles = StyleSheet.create({
  card: {
    gap: space.sm,
    padding: space.md,
    borderRadius: radius.md,
    borderWidth: StyleSheet.hairlineWidth,
  },
  head: { minHeight: 40, flexDirection: 'row', alignItems: 'center', gap: space.sm },
  fill: { flex: 1, minWidth: 0 },
  name: { fontSize: font.body, fontWeight: '600' },
  small: { fontSize: font.caption, lineHeight: 17, fontVariant: ['tabular-nums'] },
  track: { height: 5, borderRadius: radius.pill, overflow: 'hidden' },
  bar: { height: '100%' },
  foot: { flexDirection: 'row', gap: space.md },
  status: { maxWidth: '50%', fontWeight: '700' },
});
