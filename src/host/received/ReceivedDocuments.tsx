// Documents that viewers have sent and that only this app can reach, each with the way to hand it on.
import { useEffect, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { useLifetime } from '#/common/useLifetime';
import { arrivedDocuments, earlierDocuments, type KeptDocument } from '#/files/phone/keptDocuments';
import { useTexts } from '#/i18n/i18n';
import { shareFile } from '#/platform/storage/shareFile';
import { ErrorLine } from '#/ui/ErrorLine';
import { IconButton } from '#/ui/IconButton';
import { LinkButton } from '#/ui/LinkButton';
import { live } from '#/ui/live';
import { space, useColors } from '#/ui/theme';
import { StateCard } from '../parts/cards';
import { Words } from '../parts/Words';

/** However many have come, what lies below them stays near. */
const FEW = 3;
const ICON = 'document-text-outline';

/** Tells of those that have come since the app was started. */
export function ArrivedDocuments({ hint }: { hint?: string }) {
  const t = useTexts();
  const documents = useSyncExternalStore(arrivedDocuments.subscribe, arrivedDocuments.get);
  if (documents.length === 0) return null;
  return (
    <View {...live('status')}>
      <StateCard icon={ICON} tone="active" title={t('host.receive.title')} subtitle={hint}>
        <DocumentRows documents={documents} />
      </StateCard>
    </View>
  );
}

/** For the edition that has no set-up to list them in. */
export function EarlierDocuments() {
  const t = useTexts();
  const documents = useEarlierDocuments();
  if (documents.length === 0) return null;
  return (
    <StateCard icon={ICON} tone="idle" title={t('host.receive.title')}>
      <DocumentRows documents={documents} />
    </StateCard>
  );
}

export function useEarlierDocuments(): readonly KeptDocument[] {
  const until = useLifetime();
  const [documents, setDocuments] = useState<readonly KeptDocument[]>([]);
  useEffect(() => {
    void earlierDocuments().then((found) => until.aborted || setDocuments(found));
  }, [until]);
  return documents;
}

export function DocumentRows({ documents }: { documents: readonly KeptDocument[] }) {
  const t = useTexts();
  const colors = useColors();
  const [showsAll, setShowsAll] = useState(false);
  const [hasFailed, setFailed] = useState(false);
  const shown = showsAll ? documents : documents.slice(0, FEW);

  const share = async (uri: string) => {
    setFailed(false);
    await shareFile(uri).catch(() => setFailed(true));
  };
  return (
    <View>
      {shown.map(({ name, uri }) => (
        <View key={uri} style={styles.row}>
          <View style={styles.name}>
            <Words color={colors.text} isFileName>
              {name}
            </Words>
          </View>
          <IconButton
            name="share-social-outline"
            color={colors.accent}
            accessibilityLabel={t('sessionSummary.share')}
            about={name}
            onPress={() => void share(uri)}
          />
        </View>
      ))}
      {shown.length < documents.length && (
        <LinkButton label={t('session.toolMore')} onPress={() => setShowsAll(true)} />
      )}
      <ErrorLine text={hasFailed ? t('branding.settings.errGeneric') : null} />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  name: { flex: 1 },
});
