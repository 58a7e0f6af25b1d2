// Who gets in without the user being asked.
import type { AutoAcceptRestriction } from '../ground/hostAccount';
import { type ConnectionRequest, memeCompte } from '../viewers/ConnectionRequest';
import type { Pass } from '../viewers/Visitor';

type Situation = {
  guestMode: boolean;
  autoAccept: boolean;
  restriction: AutoAcceptRestriction;
  /** The same person is in, on the way in, or was so a moment ago. */
  isKnown: boolean;
};

/** Which rule lets somebody in; "known" is the yes that they had already. */
type Rule = Exclude<Pass, 'accepted'> | 'known';

export function admissionVerdict(
  { hostId, guest, unattended }: ConnectionRequest,
  situation: Situation,
): Rule | 'refuse' | 'ask' {
  if (situation.guestMode) return guest ? 'guest' : 'refuse';
  if (situation.isKnown) return 'known';
  if (unattended) return 'unattended';
  const isAutoAccepted = mayAutoAdmit(situation.autoAccept, situation.restriction, hostId);
  return isAutoAccepted ? 'autoAccept' : 'ask';
}

export function mayAutoAdmit(
  enabled: boolean,
  restriction: AutoAcceptRestriction,
  requesterId: string | undefined,
): boolean {
  return enabled && (!restriction.ownerOnly || memeCompte(requesterId, restriction.ownerUserId));
}
