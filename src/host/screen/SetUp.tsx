// What makes the phone ready for its viewers: control, keyboard and folders, and how it all works.
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { DEVICE_CTX } from '#/build/deviceClass';
import { useTexts } from '#/i18n/i18n';
import { Card } from '#/ui/Card';
import { Hint } from '#/ui/Hint';
import { Icon } from '#/ui/Icon';
import { SectionLabel } from '#/ui/SectionLabel';
import { space, useColors } from '#/ui/theme';
import { AccessibilityDisclosure } from '../accessibility/AccessibilityDisclosure';
import { ControlCard } from '../accessibility/ControlCard';
import { KeyboardCard } from '../accessibility/KeyboardCard';
import { useAccessibilityControl } from '../accessibility/useAccessibilityControl';
import type { HostValues } from '../ground/hostState';
import { Words } from '../parts/Words';
import { ReceivedFilesCard, SharedFolderCard } from './FolderCards';

const STEPS = [
  { icon: 'shield-checkmark-outline', text: 'host.step1' },
  { icon: 'eye-outline', text: 'host.step2' },
  { icon: 'desktop-outline', text: 'host.step3' },
] as const;

export function SetUp({ host }: { host: HostValues }) {
  const t = useTexts();
  const colors = useColors();
  const control = useAccessibilityControl();
  const context = DEVICE_CTX;
  return (
    <>
      {control.available && (
        <>
          <Section title={t('host.control.title')}>
            <ControlCard control={control} />
          </Section>
          <Section title={t('host.keyboard.title')}>
            <KeyboardCard autoSwitchFailed={host.imeAutoSwitchFailed} />
          </Section>
        </>
      )}
      <Section title={t('host.receive.title')}>
        <ReceivedFilesCard />
      </Section>
      <Section title={t('host.share.title')}>
        <SharedFolderCard />
      </Section>
      <Section title={t('host.howTitle')}>
        <Card style={styles.steps}>
          {STEPS.map(({ icon, text }, at) => (
            <View
              key={text}
              style={[styles.step, at > 0 && styles.line, { borderTopColor: colors.border }]}
            >
              <Icon name={icon} size={20} color={colors.accent} />
              <View style={styles.text}>
                <Words color={colors.text}>{t(text, { context })}</Words>
              </View>
            </View>
          ))}
        </Card>
        {!control.available && <Hint>{t('host.viewOnlyNote', { context })}</Hint>}
      </Section>
      <AccessibilityDisclosure
        visible={control.disclosureVisible}
        onAccept={control.acceptDisclosure}
        onDecline={control.declineDisclosure}
      />
    </>
  );
}

function Section({ title, children }: { title: string; children: ReactNode }) {
  return (
    <View>
      <SectionLabel>{title}</SectionLabel>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  steps: { paddingVertical: space.xs },
  step: { flexDirection: 'row', alignItems: 'center', gap: space.md, paddingVertical: space.md },
  line: { borderTopWidth: StyleSheet.hairlineWidth },
  text: { flex: 1 },
});
