// How sessions look and feel on this device. Each control writes its one setting at once.
import { useTexts } from '#/i18n/i18n';
import { HardwareInput } from '#/platform/input/HardwareInput';
import { useSettings } from '#/settings/SettingsProvider';
import { Labelled } from '#/ui/Field';
import { Segmented } from '#/ui/Segmented';
import { SwitchRow } from '#/ui/SwitchRow';
import { RowCard, Section } from '../../shared/Section';
import { AutoAcceptRow } from './AutoAcceptRow';
import { KeyboardSection } from './KeyboardSection';

/**
 * The values are what gets stored as `cursorSensitivity`, the labels are text keys, and `as const`
 * keeps those keys literal for `t`. The order from slow to fast matters, because `nearestSpeed`
 * settles a tie by it.
 */
const POINTER_SPEEDS = [
  { value: 0.5, label: 'settings.sensSlow' },
  { value: 1, label: 'settings.sensNormal' },
  { value: 1.8, label: 'settings.sensFast' },
] as const;

/** Of two that are equally near, the slower. */
function nearestSpeed(stored: number): number {
  // The distance from the stored speed, whichever side it lies on. For 1.5 the three distances are
  // 1, 0.5 and 0.3, so 1.8 wins.
  const away = (speed: number) => Math.abs(speed - stored);
  const speeds = POINTER_SPEEDS.map(({ value }): number => value);
  // The strict comparison keeps the earlier speed on a tie: 0.75 lies 0.25 from both 0.5 and 1,
  // and gives 0.5. No start value is passed, so `reduce` would throw on an empty list; the
  // constant above must keep at least one speed.
  return speeds.reduce((best, speed) => (away(speed) < away(best) ? speed : best));
}

/**
 * The controls hold no state of their own. They show what `settings` says and pass a patch with a
 * single key to `updateSettings`, so one control does not write back an old value of another.
 * `AutoAcceptRow` is the exception: it sits among them but reads and writes through its own hook.
 */
export function PreferenceSections() {
  const t = useTexts();
  const { settings, updateSettings } = useSettings();
  // The pointer speed is shown as the nearest of the three choices, because `Segmented` has no
  // option for a stored value in between. Showing it so does not alter the stored number; that
  // waits for a choice. The keyboard section is drawn only where hardware input is available.
  return (
    <>
      <Section label={t('settings.display')} hint={t('settings.fitHint')}>
        <RowCard>
          <SwitchRow
            first
            icon="expand-outline"
            label={t('settings.immersive')}
            sublabel={t('settings.immersiveSub')}
            value={settings.immersive}
            onChange={(immersive) => updateSettings({ immersive })}
          />
        </RowCard>
        <Labelled label={t('settings.imageFit')}>
          <Segmented
            options={[
              {
                value: 'contain',
                label: t('settings.fitContain'),
                icon: 'tablet-landscape-outline',
              },
              { value: 'cover', label: t('settings.fitCover'), icon: 'scan-outline' },
            ]}
            value={settings.videoFit}
            onChange={(videoFit) => updateSettings({ videoFit })}
          />
        </Labelled>
      </Section>

      <Section label={t('settings.theme')}>
        <Segmented
          options={[
            { value: 'dark', label: t('settings.themeDark') },
            { value: 'system', label: t('settings.themeSystem') },
          ]}
          value={settings.theme}
          onChange={(theme) => updateSettings({ theme })}
        />
      </Section>

      <Section label={t('settings.sensitivity')} hint={t('settings.sensHint')}>
        <Segmented
          options={POINTER_SPEEDS.map(({ value, label }) => ({ value, label: t(label) }))}
          value={nearestSpeed(settings.cursorSensitivity)}
          onChange={(cursorSensitivity) => updateSettings({ cursorSensitivity })}
        />
      </Section>

      <Section label={t('settings.scrollSensitivity')} hint={t('settings.scrollSensHint')}>
        <Segmented
          options={[
            { value: 'slow', label: t('settings.scrollSensSlow') },
            { value: 'normal', label: t('settings.scrollSensNormal') },
            { value: 'fast', label: t('settings.scrollSensFast') },
          ]}
          value={settings.scrollSensitivity}
          onChange={(scrollSensitivity) => updateSettings({ scrollSensitivity })}
        />
      </Section>

      {HardwareInput.isAvailable && <KeyboardSection />}

      <Section label={t('settings.controls')}>
        <RowCard>
          <SwitchRow
            first
            icon="phone-landscape-outline"
            label={t('settings.lockOrientation')}
            sublabel={t('settings.lockOrientationSub')}
            value={settings.lockOrientation}
            onChange={(lockOrientation) => updateSettings({ lockOrientation })}
          />
        </RowCard>
      </Section>

      <Section label={t('settings.connectionSection')}>
        <RowCard>
          <AutoAcceptRow explanation="settings.autoAcceptSub" />
          <SwitchRow
            icon="film-outline"
            label={t('settings.av1Codec')}
            sublabel={t('settings.av1CodecSub')}
            value={settings.av1CodecEnabled}
            onChange={(av1CodecEnabled) => updateSettings({ av1CodecEnabled })}
          />
        </RowCard>
      </Section>
    </>
  );
}
