// What somebody who asks for this phone says of themselves, read as it comes from the server.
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

/** Two requests without an account are not of the same one. */
export function memeCompte(one: string | undefined, other: string | null | undefined): boolean {
  return Boolean(one) && one === other;
}
