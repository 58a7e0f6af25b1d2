// The two answers of a form or a question: the way out, then the action. They stand side by side where
// their labels fit; where not, the action stands on top.
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { space } from './theme';

/** For the buttons in a `ButtonPair`. */
export const IN_PAIR = { flexGrow: 1, minWidth: '45%', maxWidth: '100%' } as const;

export function ButtonPair({ children }: { children: ReactNode }) {
  return <View style={styles.pair}>{children}</View>;
}

const styles = StyleSheet.create({
  pair: { flexDirection: 'row', flexWrap: 'wrap-reverse', gap: space.sm },
});
