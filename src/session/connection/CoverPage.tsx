// Covers the picture, and everything on it, with a text and a way on.
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { live } from '#/ui/live';
import { font, space } from '#/ui/theme';
import { useSession } from '../ground/SessionContext';
import { sessionColors } from '../ground/sessionTheme';

type CoverPageProps = {
  title: string;
  /** Above the title. */
  sign?: ReactNode;
  /** Nothing below is of use any more. */
  isFinal?: boolean;
  children: ReactNode;
};

export function CoverPage({ title, sign, isFinal, children }: CoverPageProps) {
  const { bars } = useSession();
  return (
    <ScrollView
      {...live('alert')}
      style={[styles.cover, isFinal && styles.final]}
      contentContainerStyle={[
        styles.content,
        { paddingTop: bars.top + space.lg, paddingBottom: bars.bottom + space.lg },
      ]}
    >
      {sign}
      <Text role="heading" style={styles.title}>
        {title}
      </Text>
      {children}
    </ScrollView>
  );
}

export function CoverText({ children }: { children: string }) {
  return <Text style={styles.text}>{children}</Text>;
}

const styles = StyleSheet.create({
  cover: { ...StyleSheet.absoluteFill, backgroundColor: sessionColors.dim },
  final: { backgroundColor: 'rgba(4,8,16,0.95)' },
  content: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.md,
    paddingHorizontal: space.xl,
  },
  title: {
    maxWidth: 480,
    color: sessionColors.text,
    fontSize: font.h2,
    fontWeight: '700',
    textAlign: 'center',
  },
  text: {
    maxWidth: 440,
    color: sessionColors.subtext,
    fontSize: font.body,
    lineHeight: 22,
    textAlign: 'center',
  },
});
