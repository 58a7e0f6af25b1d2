// What the user says before sharing starts: the device's name, and screen or camera.
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { DEVICE_CTX } from '#/build/deviceClass';
import { useTexts } from '#/i18n/i18n';
import { deviceName, modelName } from '#/platform/device/deviceFacts';
import { useSettings } from '#/settings/SettingsProvider';
import { Hint } from '#/ui/Hint';
import { Icon } from '#/ui/Icon';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { SectionLabel } from '#/ui/SectionLabel';
import { Segmented } from '#/ui/Segmented';
import { TextField } from '#/ui/TextField';
import { space, useColors } from '#/ui/theme';
import { DEFAULT_SHARE_MODE, type HostCommands } from '../ground/hostState';

const NAME_MAX_LENGTH = 40;
const OWN_NAME = deviceName || modelName || '';

/** The screen holds them, so that they are still there after a stop. */
export function useStartChoices() {
  const { settings } = useSettings();
  const [typed, setName] = useState<string | null>(null);
  const [source, setSource] = useState(DEFAULT_SHARE_MODE);
  return { name: typed ?? (settings.hostName?.trim() || OWN_NAME), setName, source, setSource };
}

type StartFormProps = {
  choices: ReturnType<typeof useStartChoices>;
  asksName: boolean;
  disabled: boolean;
  onStart: HostCommands['start'];
};

export function StartForm({ choices, asksName, disabled, onStart }: StartFormProps) {
  const t = useTexts();
  const colors = useColors();
  const { updateSettings } = useSettings();
  const { name, setName, source, setSource } = choices;
  const context = DEVICE_CTX;
  const fallbackName = OWN_NAME || t('host.defaultName', { context });

  const handleStart = () => {
    const hostName = name.trim() || fallbackName;
    setName(hostName);
    updateSettings({ hostName });
    void onStart(hostName, source);
  };

  return (
    <>
      {asksName && (
        <View>
          <SectionLabel>{t('host.nameLabel')}</SectionLabel>
          <TextField
            aria-label={t('host.nameLabel')}
            value={name}
            onChangeText={setName}
            placeholder={fallbackName}
            maxLength={NAME_MAX_LENGTH}
            returnKeyType="done"
            end={
              <View pointerEvents="none" style={styles.pencil}>
                <Icon name="create-outline" size={18} color={colors.subtext} />
              </View>
            }
          />
        </View>
      )}
      <View>
        <SectionLabel>{t('camera.sourceLabel')}</SectionLabel>
        <Segmented
          value={source}
          onChange={setSource}
          options={[
            { value: 'screen', label: t('camera.screenOption'), icon: 'phone-portrait-outline' },
            { value: 'camera', label: t('camera.cameraOption'), icon: 'camera-outline' },
          ]}
        />
        <Hint>
          {t(source === 'camera' ? 'camera.cameraHint' : 'camera.screenHint', { context })}
        </Hint>
      </View>
      <PrimaryButton
        icon="phone-portrait-outline"
        label={t('host.startBtn')}
        disabled={disabled}
        onPress={handleStart}
      />
    </>
  );
}

const styles = StyleSheet.create({ pencil: { paddingHorizontal: space.sm } });
