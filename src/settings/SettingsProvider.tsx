// Gives every screen the settings, the theme decision and the restart-needed flag.
import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { useColorScheme } from 'react-native';
import { withTimeLimit } from '#/common/timeLimit';
import { DEVICE_LANGUAGE, restartNeededNow, setAppLanguage } from '#/i18n/i18n';
import { type AppSettings, DEFAULT_SETTINGS } from './settingsRecord';
import { loadSettings, onSettingsSaved, patchSettings } from './settingsStore';

/** A catalog that is slow to come doesn't keep the app from opening; it shows when it is there. */
const LANGUAGE_LIMIT_MS = 3000;

type SettingsState = {
  settings: AppSettings;
  /** False until the stored record has been read, and its language shows. */
  isLoaded: boolean;
  isDark: boolean;
  updateSettings: (patch: Partial<AppSettings>) => void;
  /** True while a change of writing direction waits for a restart of the app. */
  restartNeeded: boolean;
  setRestartNeeded: (needed: boolean) => void;
};

const SettingsContext = createContext<SettingsState | null>(null);

export function SettingsProvider({ children }: { children: ReactNode }) {
  const [settings, setSettings] = useState<AppSettings>({ ...DEFAULT_SETTINGS });
  const [isLoaded, setLoaded] = useState(false);
  const [restartNeeded, setRestartNeeded] = useState(restartNeededNow);
  const scheme = useColorScheme();

  useEffect(() => {
    let mounted = true;
    void loadSettings().then(async (stored) => {
      if (!mounted) return;
      setSettings(stored);
      const show = () => setAppLanguage(stored.language || DEVICE_LANGUAGE).then(setRestartNeeded);
      await withTimeLimit(LANGUAGE_LIMIT_MS, show).catch(() => undefined);
      setLoaded(true);
    });
    const stop = onSettingsSaved(setSettings);
    return () => {
      mounted = false;
      stop();
    };
  }, []);

  const updateSettings = (patch: Partial<AppSettings>) => {
    setSettings((latest) => ({ ...latest, ...patch }));
    patchSettings(patch).catch(() => undefined);
  };

  const isDark = settings.theme === 'dark' || scheme !== 'light';

  return (
    <SettingsContext
      value={{ settings, isLoaded, isDark, updateSettings, restartNeeded, setRestartNeeded }}
    >
      {children}
    </SettingsContext>
  );
}

export function useSettings(): SettingsState {
  const state = useContext(SettingsContext);
  if (!state) throw new Error('useSettings must be used within SettingsProvider');
  return state;
}
