// What must be right before a new account is asked for.
import type { TextKey } from '#/i18n/i18n';
import { isCompliantPassword } from '../password/passwordPolicy';

export const isEmailAddress = (text: string) => /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text);

type SignUpEntries = { email: string; password: string; confirmation: string };

/** The first thing that is wrong, or null. */
export function signUpFault({ email, password, confirmation }: SignUpEntries): TextKey | null {
  if (!isEmailAddress(email.trim())) return 'signup.errEmailInvalid';
  if (!isCompliantPassword(password)) return 'signup.errPasswordShort';
  return confirmation === password ? null : 'signup.errPasswordMismatch';
}
