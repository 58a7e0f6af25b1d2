// What the user has typed into the sign-in and sign-up forms; it stays when they change forms.
export type Draft = {
  email: string;
  password: string;
  firstName: string;
  /** Shows passwords in clear. */
  passwordShown: boolean;
};

export const EMPTY_DRAFT: Draft = { email: '', password: '', firstName: '', passwordShown: false };

/** The address as the service knows it. */
export function typedEmail({ email }: Draft): string {
  return email.trim().toLowerCase();
}
