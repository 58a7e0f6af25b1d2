// The branding that the signed-in user sees: that of the first organisation that has any.
import { useEffect, useState } from 'react';
import { Epoch } from '#/common/Epoch';
import { watchApiSession } from './apiClient';
import { apiGetOrganizations, fetchPublicBranding } from './organizations';

export type OrgBranding = {
  name: string;
  /** An image data URL. */
  logo: string | null;
  colorPrimary: string | null;
};

const loads = new Epoch();
let cache: { branding: OrgBranding | null; current: () => boolean } | null = null;

export function clearOrgBrandCache(): void {
  loads.end();
}

/** Undefined while not loaded for whoever is signed in now. */
function cachedBranding(): OrgBranding | null | undefined {
  return cache?.current() ? cache.branding : undefined;
}

async function findBranding(): Promise<OrgBranding | null> {
  const branded = (await apiGetOrganizations()).find(
    ({ organization }) =>
      organization.hasBrandingLogo ||
      organization.brandingColorPrimary ||
      organization.brandingColorSecondary,
  )?.organization;
  if (!branded) return null;
  const details = await fetchPublicBranding(branded.id);
  return {
    name: branded.name,
    logo: details?.logo ?? null,
    colorPrimary: branded.brandingColorPrimary ?? details?.colorPrimary ?? null,
  };
}

export function useOrgBranding(): OrgBranding | null {
  const [branding, setBranding] = useState(() => cachedBranding() ?? null);

  useEffect(() => {
    if (cachedBranding() !== undefined) return;
    const sameSession = watchApiSession();
    const sameLoad = loads.watch();
    const current = () => sameSession() && sameLoad();
    let mounted = true;
    void findBranding()
      .catch(() => null)
      .then((found) => {
        if (!current()) return;
        cache = { branding: found, current };
        if (mounted) setBranding(found);
      });
    return () => {
      mounted = false;
    };
  }, []);

  return branding;
}
