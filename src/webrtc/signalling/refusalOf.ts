// Why the server turns a request down for good, where the screen has words for it.

/** The callback that tells of it. */
type Refusal =
  | 'onGuestTokenRequired'
  | 'onGuestDenied'
  | 'onGuestCannotView'
  | 'onEmailNotVerified'
  | 'onSolicitationRateLimited';

const REFUSALS = new Map<string | undefined, Refusal>([
  ['guest_token_required', 'onGuestTokenRequired'],
  ['guest_denied', 'onGuestDenied'],
  ['guest_cannot_view', 'onGuestCannotView'],
  ['email_not_verified', 'onEmailNotVerified'],
  ['solicitation_rate_limited', 'onSolicitationRateLimited'],
]);

export function refusalOf(code: string | undefined): Refusal | undefined {
  return REFUSALS.get(code);
}
