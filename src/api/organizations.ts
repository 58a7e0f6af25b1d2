// The organisations of the signed-in user, what a member's role allows, and their branding.
import { base64ToBytes } from '#/common/base64';
import { asId, asList, asObject, asText } from '#/common/json';
import { claimsTooMuch } from '#/platform/picture/imageLimit';
import { ApiError } from './ApiError';
import { apiFetch } from './apiClient';

export type OrgMembership = {
  /** "owner", "admin", "viewer" or another. */
  role: string;
  organization: {
    id: string;
    name: string;
    hasBrandingLogo: boolean;
    brandingColorPrimary: string | null;
    brandingColorSecondary: string | null;
  };
};

export type PublicBranding = {
  name: string;
  /** An image data URL. */
  logo: string | null;
  colorPrimary: string | null;
  colorSecondary: string | null;
};

export type BrandingUpdate = { logo?: string; colorPrimary?: string; colorSecondary?: string };

/** The largest logo file that is sent as it was picked. */
export const LOGO_MAX_BYTES = 262_144;
export const ACCEPTED_LOGO_TYPES = ['image/png', 'image/jpeg', 'image/webp'];

function membership(entry: unknown): OrgMembership | [] {
  const member = asObject(entry) ?? {};
  const organization = asObject(member.organization) ?? {};
  const id = asId(organization.id);
  if (!id) return [];
  return {
    role: asText(member.role) ?? '',
    organization: {
      id,
      name: asText(organization.name) ?? '',
      hasBrandingLogo: organization.hasBrandingLogo === true,
      brandingColorPrimary: asText(organization.brandingColorPrimary) ?? null,
      brandingColorSecondary: asText(organization.brandingColorSecondary) ?? null,
    },
  };
}

export async function apiGetOrganizations(): Promise<OrgMembership[]> {
  const reply = await apiFetch('/organizations');
  const memberships = reply === undefined ? [] : asList(reply);
  if (!memberships) throw new Error('The service sent no list of organisations');
  return memberships.flatMap(membership);
}

/** The organisations whose branding the user may edit. */
export function eligibleBrandingOrgs(memberships: readonly OrgMembership[]): OrgMembership[] {
  return memberships.filter(({ role }) => role === 'owner' || role === 'admin');
}

/** The organisations whose AI provider key the user may set. */
export function eligibleByoKeyOrgs(memberships: readonly OrgMembership[]): OrgMembership[] {
  return memberships.filter(({ role }) => role === 'owner');
}

/** Whether the organisation writes session summaries for this member. */
export function isSummaryEligible({ role }: OrgMembership): boolean {
  return role !== 'viewer';
}

const brandingPath = (orgId: string) => `/organizations/${encodeURIComponent(orgId)}/branding`;
const brandingById = new Map<string, Promise<PublicBranding | null>>();

/** As it is stored now; null when there is none. Fails when that could not be learnt. */
export async function apiGetPublicBranding(orgId: string): Promise<PublicBranding | null> {
  try {
    return publicBranding(await apiFetch(`${brandingPath(orgId)}-public`));
  } catch (error) {
    if (error instanceof ApiError && error.status === 404) return null;
    throw error;
  }
}

/** Never fails. One answer an organisation, until the cache is cleared; a failure is not kept. */
export function fetchPublicBranding(orgId: string): Promise<PublicBranding | null> {
  const known = brandingById.get(orgId);
  if (known) return known;
  const branding: Promise<PublicBranding | null> = apiGetPublicBranding(orgId).catch(() => {
    if (brandingById.get(orgId) === branding) brandingById.delete(orgId);
    return null;
  });
  brandingById.set(orgId, branding);
  return branding;
}

export function clearBrandingCache(): void {
  brandingById.clear();
}

function publicBranding(reply: unknown): PublicBranding | null {
  const branding = asObject(reply);
  if (!branding) return null;
  const logo = asText(branding.logo) ?? '';
  return {
    name: asText(branding.name) ?? '',
    logo: isShowable(logo) ? logo : null,
    colorPrimary: asText(branding.colorPrimary) ?? null,
    colorSecondary: asText(branding.colorSecondary) ?? null,
  };
}

function isShowable(logo: string): boolean {
  const type = ACCEPTED_LOGO_TYPES.find((accepted) => logo.startsWith(`data:${accepted};base64,`));
  if (!type) return false;
  try {
    return !claimsTooMuch(base64ToBytes(logo.slice(logo.indexOf(',') + 1)));
  } catch {
    return false;
  }
}

export async function apiSetOrgBranding(orgId: string, branding: BrandingUpdate): Promise<void> {
  await apiFetch(brandingPath(orgId), { method: 'PUT', body: JSON.stringify(branding) });
}

export async function apiDeleteOrgBranding(orgId: string): Promise<void> {
  await apiFetch(brandingPath(orgId), { method: 'DELETE' });
}
