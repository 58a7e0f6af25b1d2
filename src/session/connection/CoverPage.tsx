// Covers the picture, and everything on it, with a text and a way on.
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { live } from '#/ui/live';
import { font, space } from '#/ui/theme';
import { useSession } from '../ground/SessionContext';
import { sessionColors } from '../ground/sessionTheme';

type CoverPageProps = {
  title: string;
  texts: readonly string[];
  /** Above the title. */
  sign?: ReactNode;
  /** Nothing below is of use any more. */
  isFinal?: boolean;
  /** The ways on. */
  children: ReactNode;
};

export function CoverPage({ title, texts, sign, isFinal, children }: CoverPageProps) {
  const { bars } = useSession();
  return (
    <ScrollView
      style={[styles.cover, isFinal && styles.final]}
      contentContainerStyle={[
        styles.content,
        { paddingTop: bars.top + space.lg, paddingBottom: bars.bottom + space.lg },
      ]}
    >
      {sign}
      {/* Whatever changes in here has all of it read out again. */}
      <View {...live('alert')} style={styles.texts}>
        <Text role="heading" style={styles.title}>
          {title}
        </Text>
        {texts.map((text) => (
          <Text key={text} style={styles.text}>
            {text}
          </Text>
        ))}
      </View>
      {children}
    </ScrollView>
  );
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
  texts: { alignItems: 'center', gap: space.md },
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
