// The screen before an account session: signing in, signing up, and the steps between.
import { useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { KeyboardSafeScrollView } from '#/ui/keyboard/KeyboardSafeScrollView';
import { KeyboardSafeView } from '#/ui/keyboard/KeyboardSafeView';
import { space, useColors } from '#/ui/theme';
import { useTopInset } from '#/ui/topInset';
import { useBackButton } from '#/ui/useBackButton';
import { type Draft, EMPTY_DRAFT } from './draft';
import { LanguageButton } from './LanguageButton';
import { LoginHead } from './LoginHead';
import { SecondFactorStep } from './SecondFactorStep';
import { SentCard } from './SentCard';
import { SignInForm } from './SignInForm';
import { SignUpForm } from './SignUpForm';
import { useEntry } from './useEntry';
import { useMagicLink } from './useMagicLink';
import type { SentMail } from './useSignIn';

type LoginScreenProps = {
  /** A session is open. */
  onAuthenticated: () => void;
  onConfigureClientStation?: () => void;
  /** From an e-mailed sign-in link that opened the app. */
  magicLinkToken?: string | null;
  /** The token is in use from now on, and must not be given again. */
  onMagicLinkTaken?: () => void;
};

type Step = 'signIn' | 'signUp' | SentMail;

// About how much room the forms take; what is left of a taller window is shared above and below.
const FORM_HEIGHT = 700;
const SIGN_UP_HEIGHT = 860;
/** A lower window has no room for the head above a form. */
const LOW_WINDOW = 480;

export function LoginScreen({
  onAuthenticated,
  onConfigureClientStation,
  magicLinkToken = null,
  onMagicLinkTaken,
}: LoginScreenProps) {
  const { bg } = useColors();
  const top = useTopInset();
  const { width, height } = useWindowDimensions();
  const [step, setStep] = useState<Step>('signIn');
  const [draft, setDraft] = useState(EMPTY_DRAFT);
  const entry = useEntry(onAuthenticated);
  const { challenge } = entry;
  useMagicLink(entry, magicLinkToken, () => {
    onMagicLinkTaken?.();
    entry.forgetLock();
    setStep('signIn');
  });

  const edit = (change: Partial<Draft>) => {
    if (change.email !== undefined) entry.forgetLock();
    setDraft((before) => ({ ...before, ...change }));
  };
  const switchMode = (next: 'signIn' | 'signUp') => {
    entry.complain(null);
    setStep(next);
  };
  const backToSignIn = () => (challenge ? entry.cancel2fa() : switchMode('signIn'));

  const shown = challenge ? 'secondFactor' : step;
  const goBack = () => {
    if (!entry.busy) backToSignIn();
  };
  useBackButton(shown === 'signIn' ? null : goBack);

  const content = () => {
    if (challenge) {
      return (
        <SecondFactorStep
          key={challenge.challengeToken}
          entry={entry}
          challenge={challenge}
          onBack={backToSignIn}
        />
      );
    }
    switch (step) {
      case 'signIn':
        return (
          <SignInForm
            entry={entry}
            draft={draft}
            onEdit={edit}
            onSent={(mail) => {
              setStep(mail);
              // Whoever comes back from the mail has a new one, and would type it behind the old.
              if (mail === 'reset') edit({ password: '' });
            }}
            onSignUp={() => switchMode('signUp')}
            onConfigureClientStation={onConfigureClientStation}
          />
        );
      case 'signUp':
        return <SignUpForm entry={entry} draft={draft} onEdit={edit} onBack={backToSignIn} />;
      default:
        return <SentCard mail={step} onBack={backToSignIn} />;
    }
  };

  // Measured from the top rather than centred, so that nothing moves when an error line comes.
  const headroom = Math.max(0, height - (shown === 'signUp' ? SIGN_UP_HEIGHT : FORM_HEIGHT)) / 2;
  const isBeside = height < LOW_WINDOW && width > height;
  return (
    <KeyboardSafeView style={[styles.screen, { backgroundColor: bg }]}>
      {/* Each step begins at its top, however far the one before was scrolled. */}
      <KeyboardSafeScrollView
        key={shown}
        contentContainerStyle={[styles.content, { paddingTop: top + space.md }]}
      >
        <LanguageButton />
        <View style={[styles.column, { marginTop: headroom }, isBeside && styles.beside]}>
          <LoginHead />
          <View style={isBeside && styles.form}>{content()}</View>
        </View>
      </KeyboardSafeScrollView>
    </KeyboardSafeView>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  content: { paddingHorizontal: space.xl, paddingBottom: space.xl },
  column: {
    width: '100%',
    maxWidth: 400,
    alignSelf: 'center',
    gap: space.xxl,
    paddingVertical: space.lg,
  },
  beside: { maxWidth: 640, flexDirection: 'row', paddingVertical: space.sm },
  form: { flex: 1 },
});
