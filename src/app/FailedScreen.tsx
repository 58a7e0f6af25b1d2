// Stands in for a screen that has thrown. Whoever wants to go on has it drawn anew, or leaves it.
import { StyleSheet, View } from 'react-native';
import { isHostSharing } from '#/host/ground/hostState';
import { useHostValues, useStopSharing } from '#/host/HostProvider';
import { StopBar } from '#/host/parts/StopBar';
import { useTexts } from '#/i18n/i18n';
import { IconButton } from '#/ui/IconButton';
import { LoadErrorBanner } from '#/ui/LoadErrorBanner';
import { ScreenHeader } from '#/ui/ScreenHeader';
import { space } from '#/ui/theme';
import {
  type AppMode,
  homeRouteFor,
  isRouteAllowed,
  type RouteContext,
  settingsRouteFor,
} from './appMode';
import { type ScreenRoute, type SimpleRouteName, simpleRoute } from './route';

type FailedScreenProps = {
  /**
   * The route whose screen threw. Retry passes this same value to `go`, so its parameters, such as
   * the client of an interventions list, are kept.
   */
  at: ScreenRoute;
  mode: AppMode;
  context: RouteContext;
  go: (route: ScreenRoute) => void;
};

/**
 * It has to work in whatever mode the failure came, so each way on is worked out from `mode` and
 * `context` and not from the screen that threw.
 */
export function FailedScreen({ at, mode, context, go }: FailedScreenProps) {
  const t = useTexts();
  // Null in the modes `loading` and `quicksupport`; the header then has no back button.
  const home = homeRouteFor(mode, context);
  // This gives a name even where the mode forbids it, so the next step asks `isRouteAllowed`. At a
  // failing `login`, for example, home is `login` too, but `settings` is refused to a signed-out
  // account and no settings button shows.
  const settings = settingsRouteFor(mode);
  // From a home that fails again and again, the settings are the only way on.
  const isStuck = at.name === home && isRouteAllowed(mode, settings, context);
  // Returns a handler and does not navigate itself, so it can be called while drawing.
  const to = (name: SimpleRouteName) => () => go(simpleRoute(name));
  // Sharing can outlive the screen that failed, so its state is read here and Stop is offered
  // below.
  const { status } = useHostValues();
  const stopSharing = useStopSharing();
  return (
    <>
      <ScreenHeader
        title={t('common.appName')}
        onBack={home && at.name !== home ? to(home) : undefined}
      >
        {isStuck && (
          <IconButton
            name="settings-outline"
            accessibilityLabel={t('devices.settingsA11y')}
            onPress={to(settings)}
          />
        )}
      </ScreenHeader>
      <View style={styles.page}>
        <LoadErrorBanner text={t('clientStation.errGeneric')} onRetry={() => go(at)} />
      </View>
      {isHostSharing(status) && (
        <StopBar
          icon="stop-circle-outline"
          label={t('host.stopBtn')}
          onPress={() => void stopSharing()}
        />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, justifyContent: 'center', padding: space.xl },
});
