// Everything inside the providers: the one screen that the route names, between the banners of the
// app as a whole. The quick-support edition only ever shares this device.
import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { setSecondFactorRequiredHandler } from '#/api/secondFactorSignal';
import { useAuth } from '#/auth/AuthProvider';
import { useSelfDeviceRegistration } from '#/auth/useSelfDeviceRegistration';
import { useSignInLink } from '#/auth/useSignInLink';
import { IS_QUICKSUPPORT } from '#/build/edition';
import { useHostValues } from '#/host/HostProvider';
import { setPushNavigationHandler, setupPushResponseListener } from '#/push/notifications';
import { markLocalSessionEnded } from '#/screens/devices/localSessionEnd';
import { useSettings } from '#/settings/SettingsProvider';
import { useStation } from '#/station/stationStore';
import { useTechnicianSession, useTechnicianSessionGuards } from '#/station/technicianSession';
import { AppStatusBar } from '#/ui/AppStatusBar';
import { FaultBarrier } from '#/ui/FaultBarrier';
import { useSecondTapShield } from '#/ui/SecondTapShield';
import { useColors } from '#/ui/theme';
import { BelowBanner, bannersEnd } from '#/ui/topInset';
import { useSideInsets } from '#/ui/useSideInsets';
import { deduceAppMode } from './appMode';
import { RestartBanner } from './banners/RestartBanner';
import { SecondFactorBanner } from './banners/SecondFactorBanner';
import { TechnicianSessionBanner } from './banners/TechnicianSessionBanner';
import { WatchedBanner } from './banners/WatchedBanner';
import { FailedScreen } from './FailedScreen';
import { RouteScreen } from './RouteScreen';
import { simpleRoute } from './route';
import { GuestHostScreen } from './screens';
import { UpdateBanner } from './updates/UpdateBanner';
import { useUpdateCheck } from './updates/useUpdateCheck';
import { useRoute } from './useRoute';

export function AppContent() {
  const { accessToken, isLoading, isSigningOut } = useAuth();
  const { isDark, isLoaded } = useSettings();
  const colors = useColors();
  const { top, bottom } = useSafeAreaInsets();
  const { start, end } = useSideInsets();
  const station = useStation();
  const technician = useTechnicianSession();
  const [secondFactorRequired, setSecondFactorRequired] = useState(false);
  const [guestViewers, setGuestViewers] = useState(0);
  const { viewerCount } = useHostValues();

  const mode = deduceAppMode({ isQuickSupport: IS_QUICKSUPPORT, stationLoad: station.load });
  const authenticated = accessToken !== null;
  const technicianActive = technician !== null;
  const technicianOnStation = mode === 'clientStation' ? technician : null;
  const context = { authenticated, technicianActive };
  const [route, go] = useRoute(mode, context, isLoading);
  useSecondTapShield(route.name);
  const showsSession = route.name === 'session';
  const inSession = showsSession || viewerCount > 0 || guestViewers > 0;

  const signInLink = useSignInLink({
    ready: !isLoading && !isSigningOut && mode !== 'loading',
    authenticated,
    accountMode: mode === 'account',
    onLogin: () => go(simpleRoute('login')),
  });
  const update = useUpdateCheck(inSession);
  useSelfDeviceRegistration(authenticated, mode === 'account');
  useTechnicianSessionGuards(technicianOnStation !== null);

  useEffect(() => {
    setSecondFactorRequiredHandler(setSecondFactorRequired);
    return () => setSecondFactorRequiredHandler(null);
  }, []);

  // Leaving a session ends it and cuts its transfer, and nobody taps a notification for that.
  const followTap = useEffectEvent(() => {
    if (!showsSession) go(simpleRoute('devices'));
  });
  useEffect(() => {
    setPushNavigationHandler(() => followTap());
    const stopListening = setupPushResponseListener();
    return () => {
      stopListening();
      setPushNavigationHandler(null);
    };
  }, []);

  if (isLoading || !isLoaded || mode === 'loading') return null;

  const screen =
    route.name === 'failed' ? (
      <FailedScreen at={route.at} mode={mode} context={context} go={go} />
    ) : (
      <FaultBarrier
        onFault={() => {
          if (route.name !== 'session') return go({ name: 'failed', at: route });
          // It has ended, and whether another may begin is asked where sessions are opened.
          markLocalSessionEnded(route.hostId);
          go({ name: 'failed', at: simpleRoute('devices') });
        }}
      >
        {IS_QUICKSUPPORT ? (
          <GuestHostScreen onViewersChange={setGuestViewers} />
        ) : (
          <RouteScreen route={route} mode={mode} go={go} signInLink={signInLink} />
        )}
      </FaultBarrier>
    );

  // A session needs its room, and the way to the settings would end it.
  const isWarned =
    secondFactorRequired && !showsSession && route.name !== 'login' && mode !== 'clientStation';
  const isWatched = viewerCount > 0 && route.name !== 'host';
  const hasBanner = isWarned || isWatched || technicianOnStation !== null;
  // A session's picture may reach behind notches and system bars; all else keeps clear of them.
  const clear = !showsSession && { paddingStart: start, paddingEnd: end, paddingBottom: bottom };
  return (
    <View
      style={[styles.root, { paddingTop: hasBanner ? top : 0, backgroundColor: colors.bg }, clear]}
    >
      {/* A session is dark in either look. */}
      <AppStatusBar onDark={isDark || showsSession} />
      {technicianOnStation && <TechnicianSessionBanner session={technicianOnStation} />}
      {isWatched && (
        <View style={showsSession && { paddingStart: start, paddingEnd: end }}>
          {/* The way there would end the session, and whatever it transfers. */}
          <WatchedBanner onOpenHost={showsSession ? null : () => go(simpleRoute('host'))} />
        </View>
      )}
      {isWarned && <SecondFactorBanner onOpenSettings={() => go(simpleRoute('settings'))} />}
      <View
        style={styles.screen}
        onLayout={({ nativeEvent }) => bannersEnd.set(nativeEvent.layout.y)}
      >
        <BelowBanner value={hasBanner}>{screen}</BelowBanner>
      </View>
      {!IS_QUICKSUPPORT && !showsSession && <RestartBanner />}
      {update.banner && !inSession && (
        <UpdateBanner banner={update.banner} url={update.url} onDismiss={update.dismiss} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({ root: { flex: 1 }, screen: { flex: 1 } });
