// What a password that a user chooses must be made of. The service may ask for more.
const PASSWORD_MIN_LENGTH = 10;

type PasswordChecks = Record<'length' | 'upper' | 'lower' | 'digit' | 'special', boolean>;

/** The rules that a password meets, exactly as it was typed. */
export function passwordChecks(password: string): PasswordChecks {
  return {
    length: password.length >= PASSWORD_MIN_LENGTH,
    upper: /[A-Z]/.test(password),
    lower: /[a-z]/.test(password),
    digit: /[0-9]/.test(password),
    // Accented and non-Latin letters count here, and only here.
    special: /[^A-Za-z0-9]/.test(password),
  };
}

export function isCompliantPassword(password: string): boolean {
  return Object.values(passwordChecks(password)).every(Boolean);
}
