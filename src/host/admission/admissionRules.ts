// Who gets in without the user being asked.
import { asObject, asText } from '#/common/json';
import { nameInALine } from '../ground/bannerText';

/** No address is longer. */
const EMAIL_LENGTH = 254;

export type ConnectionRequest = {
  viewerId: string;
  /** The account that asks, as the server vouches for it. */
  hostId: string | undefined;
  sdp: string;
  unattended: boolean;
  guest: boolean;
  brandingOrgId: string | undefined;
  requesterEmail: string | undefined;
};

/** On a client station, auto-accept is for the station's owner alone. */
export type AutoAcceptRestriction =
  { ownerOnly: false } | { ownerOnly: true; ownerUserId: string | null };

export const NO_RESTRICTION: AutoAcceptRestriction = { ownerOnly: false };

type Situation = {
  guestMode: boolean;
  autoAccept: boolean;
  restriction: AutoAcceptRestriction;
  /** The same person is in, on the way in, or was so a moment ago. */
  isKnown: boolean;
};

/** Without an offer, or with neither a viewer nor an account, there is nothing to answer. */
export function readConnectionRequest(payload: unknown): ConnectionRequest | undefined {
  const fields = asObject(payload) ?? {};
  const hostId = asText(fields.hostId);
  const viewerId = asText(fields.viewerId) || hostId;
  const sdp = asText(fields.sdp);
  if (!viewerId || !sdp) return undefined;
  return {
    viewerId,
    hostId,
    sdp,
    unattended: fields.unattended === true,
    guest: fields.guest === true,
    brandingOrgId: asText(fields.brandingOrgId) || undefined,
    requesterEmail: nameInALine(asText(fields.requesterEmail) ?? '', EMAIL_LENGTH) || undefined,
  };
}

/** Which rule lets somebody in; "known" is the yes that they had already. */
type Rule = 'guest' | 'known' | 'unattended' | 'autoAccept';

/** By which yes somebody may be here. */
export type Pass = 'accepted' | Exclude<Rule, 'known'>;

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

/** Two requests without an account are not of the same one. */
export function memeCompte(one: string | undefined, other: string | null | undefined): boolean {
  return Boolean(one) && one === other;
}
