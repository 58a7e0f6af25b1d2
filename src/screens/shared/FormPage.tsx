// A screen of sections or forms: its header, and one column that scrolls clear of the soft keyboard.
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { KeyboardSafeScrollView } from '#/ui/keyboard/KeyboardSafeScrollView';
import { KeyboardSafeView } from '#/ui/keyboard/KeyboardSafeView';
import { PAGE_COLUMN } from '#/ui/pageColumn';
import { ScreenHeader } from '#/ui/ScreenHeader';
import { space } from '#/ui/theme';

type FormPageProps = { title: string; onBack: () => void; backLabel?: string; children: ReactNode };

export function FormPage({ children, ...header }: FormPageProps) {
  return (
    <KeyboardSafeView style={styles.screen}>
      <ScreenHeader {...header} />
      <KeyboardSafeScrollView contentContainerStyle={styles.page}>
        {children}
      </KeyboardSafeScrollView>
    </KeyboardSafeView>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  page: {
    ...PAGE_COLUMN,
    gap: space.xl + space.xs,
    paddingTop: space.lg,
    paddingBottom: space.xxxl,
  },
});
