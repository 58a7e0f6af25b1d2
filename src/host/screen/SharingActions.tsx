// What the user can do while the phone is shared, short of stopping it.
import { StyleSheet, View } from 'react-native';
import { useLifetime } from '#/common/useLifetime';
import { type TextKey, useTexts } from '#/i18n/i18n';
import { ZqrTorch } from '#/platform/capture/ZqrTorch';
import { confirmDialog } from '#/ui/dialogs/dialogs';
import { ErrorLine } from '#/ui/ErrorLine';
import { live } from '#/ui/live';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { space, useColors } from '#/ui/theme';
import { ChatButton } from '../chat/ChatButton';
import { type HostValues, type MobileHostState, sharesClipboard } from '../ground/hostState';
import { Words } from '../parts/Words';

function torchUnavailableKey({ torchError, cameraFacing, rearNoFlash }: HostValues): TextKey {
  switch (torchError) {
    case 'no_flash':
      return cameraFacing === 'environment' || rearNoFlash
        ? 'camera.torchNoFlashDevice'
        : 'camera.torchNoFlash';
    case 'no_module':
    case 'not_camera2':
    case 'reflection':
      return 'camera.torchUnsupported';
    default:
      return 'camera.torchFailed';
  }
}

export function SharingActions({ host }: { host: MobileHostState }) {
  const t = useTexts();
  const colors = useColors();
  const until = useLifetime();
  const isCamera = host.shareMode === 'camera';

  // The camera shows the room, which the user didn't mean to share when they began.
  const handleSourceSwitch = async () => {
    if (isCamera) return host.switchShareMode('screen');
    const action = t('camera.toCameraBtn');
    if (await confirmDialog({ title: action, message: t('camera.cameraHint'), action, until })) {
      host.switchShareMode('camera');
    }
  };

  return (
    <View style={styles.actions}>
      {host.status !== 'starting' && (
        <PrimaryButton
          variant="ghost"
          icon={isCamera ? 'phone-portrait-outline' : 'camera-outline'}
          label={t(isCamera ? 'camera.backToScreenBtn' : 'camera.toCameraBtn')}
          loading={host.shareModeSwitching}
          onPress={() => void handleSourceSwitch()}
        />
      )}
      <ErrorLine text={host.shareModeError} />
      {isCamera && (
        <>
          <PrimaryButton
            variant="ghost"
            icon="camera-reverse-outline"
            label={t('camera.switchBtn')}
            onPress={host.switchCamera}
          />
          {ZqrTorch.isAvailable && (
            <PrimaryButton
              variant="ghost"
              icon={host.torchOn ? 'flashlight' : 'flashlight-outline'}
              label={t(host.torchOn ? 'camera.torchOffBtn' : 'camera.torchOnBtn')}
              onPress={host.toggleTorch}
            />
          )}
          <ErrorLine text={host.torchError && t(torchUnavailableKey(host))} />
        </>
      )}
      <ChatButton host={host} />
      <PrimaryButton
        variant="ghost"
        icon={host.clipboardSent ? 'checkmark' : 'clipboard-outline'}
        label={t('host.clipboard.sendBtn')}
        disabled={!sharesClipboard(host)}
        onPress={host.sendClipboardToPc}
      />
      {host.clipboardReceived && (
        <View {...live('status')}>
          <Words centered color={colors.accent}>
            {t('host.clipboard.received')}
          </Words>
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({ actions: { gap: space.sm + 2 } });
