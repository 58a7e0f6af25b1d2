// Whether viewers can type on this phone: the app's own keyboard must be enabled, and be the current one.
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { DEVICE_CTX } from '#/build/deviceClass';
import { useTexts } from '#/i18n/i18n';
import { RemoteControl } from '#/platform/input/RemoteControl';
import { useSettings } from '#/settings/SettingsProvider';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { SwitchRow } from '#/ui/SwitchRow';
import { space, useColors } from '#/ui/theme';
import { StateCard } from '../parts/cards';
import { Words } from '../parts/Words';
import { remoteKeyboardLabel } from './androidServiceLabels';

// Nothing tells of a change: Android's picker lies over the app without sending it to the background.
const POLL_MS = 1200;

function useRemoteKeyboard() {
  const [enabled, setEnabled] = useState(false);
  const [selected, setSelected] = useState(false);
  useEffect(() => {
    let isWatching = true;
    const refresh = () => {
      void RemoteControl.isImeEnabled().then((answer) => isWatching && setEnabled(answer));
      void RemoteControl.isImeSelected().then((answer) => isWatching && setSelected(answer));
    };
    refresh();
    const poll = setInterval(refresh, POLL_MS);
    return () => {
      isWatching = false;
      clearInterval(poll);
    };
  }, []);
  return { enabled, selected };
}

export function KeyboardCard({ autoSwitchFailed }: { autoSwitchFailed: boolean }) {
  const t = useTexts();
  const colors = useColors();
  const { settings, updateSettings } = useSettings();
  const auto = settings.imeAutoSwitch;
  const { enabled, selected } = useRemoteKeyboard();
  const values = { keyboard: remoteKeyboardLabel(), context: DEVICE_CTX };

  if (!enabled) {
    return (
      <StateCard
        icon="create-outline"
        tone="danger"
        title={t('host.keyboard.disabledTitle')}
        subtitle={t('host.keyboard.disabledSub', values)}
      >
        <PrimaryButton
          variant="ghost"
          icon="settings-outline"
          label={t('host.keyboard.enableBtn')}
          onPress={RemoteControl.openImeSettings}
        />
        <Words kind="note">{t('host.keyboard.enableHint', values)}</Words>
      </StateCard>
    );
  }

  const unselected = auto ? 'host.keyboard.selectSubAuto' : 'host.keyboard.selectSub';
  const hasFailed = autoSwitchFailed && !selected;
  return (
    <StateCard
      icon={selected ? 'create' : 'create-outline'}
      tone={selected ? 'live' : 'danger'}
      title={t(selected ? 'host.keyboard.readyTitle' : 'host.keyboard.selectTitle')}
      subtitle={t(selected ? 'host.keyboard.readySub' : unselected, values)}
    >
      {!selected && (
        <>
          <PrimaryButton
            variant="ghost"
            icon="swap-horizontal-outline"
            label={t('host.keyboard.selectBtn')}
            onPress={RemoteControl.showImePicker}
          />
          <Words kind="note">{t('host.keyboard.selectHint', values)}</Words>
        </>
      )}
      <View style={styles.auto}>
        <SwitchRow
          label={t('host.keyboard.autoSwitchLabel')}
          sublabel={t('host.keyboard.autoSwitchSub', values)}
          value={auto}
          onChange={(imeAutoSwitch) => updateSettings({ imeAutoSwitch })}
        />
      </View>
      {auto && (
        <Words kind="note" color={hasFailed ? colors.error : colors.subtext}>
          {t(hasFailed ? 'host.keyboard.autoFailed' : 'host.keyboard.autoOn', values)}
        </Words>
      )}
    </StateCard>
  );
}

const styles = StyleSheet.create({ auto: { marginBottom: -space.md } });
