// A screen whose code the app doesn't need in order to open. It shows at once when its code is there,
// which React's own `lazy` doesn't: that holds a spinner up for a third of a second.
import { type ComponentType, useEffect, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { Store } from '#/common/Store';
import { useTexts } from '#/i18n/i18n';
import { LoadErrorBanner } from './LoadErrorBanner';
import { LoadingPage } from './LoadingPage';
import { ScreenHeader } from './ScreenHeader';
import { space } from './theme';
import { useBackButton } from './useBackButton';

type WayBack = (() => void) | undefined;

/** Until it is there, the way back is its `onBack`, unless `wayBack` names another. */
export function deferred<Props extends object>(
  fetchCode: () => Promise<ComponentType<Props>>,
  { wayBack }: { wayBack?: (props: Props) => WayBack } = {},
) {
  const code = new Store<{ Screen: ComponentType<Props> } | 'coming' | 'failed' | null>(null);

  /** Fetches the code ahead of its use, unless it is there or on its way. */
  const preload = (): void => {
    if (code.get() !== null && code.get() !== 'failed') return;
    code.set('coming');
    fetchCode().then(
      (Screen) => code.set({ Screen }),
      (error: unknown) => {
        console.warn('[App] a screen could not be loaded:', error);
        code.set('failed');
      },
    );
  };

  function Deferred(props: Props & { onBack?: WayBack }) {
    const now = useSyncExternalStore(code.subscribe, code.get);
    useEffect(preload, []);
    const onBack = wayBack?.(props) ?? props.onBack;
    if (now === 'failed') return <NotFetched onRetry={preload} onBack={onBack} />;
    return now === null || now === 'coming' ? (
      <Coming onBack={onBack} />
    ) : (
      <now.Screen {...props} />
    );
  }
  return Object.assign(Deferred, { preload });
}

function Coming({ onBack }: { onBack: WayBack }) {
  useBackButton(onBack ?? null);
  return <LoadingPage />;
}

function NotFetched({ onRetry, onBack }: { onRetry: () => void; onBack: WayBack }) {
  const t = useTexts();
  return (
    <>
      <ScreenHeader title={t('common.appName')} onBack={onBack} />
      <View style={styles.page}>
        <LoadErrorBanner text={t('errors.network')} onRetry={onRetry} />
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, justifyContent: 'center', padding: space.xl },
});
