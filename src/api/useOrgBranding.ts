// The branding that the signed-in user sees: that of the first organisation that has any.
import { useEffect, useState } from 'react';
import { accountLife } from './accountLife';
import { apiGetOrganizations, fetchPublicBranding } from './organizations';

export type OrgBranding = {
  name: string;
  /** An image data URL. */
  logo: string | null;
  colorPrimary: string | null;
};

type Load = { life: AbortSignal; done: Promise<void>; branding: OrgBranding | null };

let latest: Load | null = null;

export function clearOrgBrandCache(): void {
  latest = null;
}

/** The load for whoever is signed in now, if there is one. */
function currentLoad(): Load | null {
  return latest?.life.aborted ? null : latest;
}

function beginLoad(): Load {
  const keep = (branding: OrgBranding | null) => {
    load.branding = branding;
  };
  const load: Load = {
    life: accountLife(),
    done: findBranding().then(keep, () => undefined),
    branding: null,
  };
  latest = load;
  return load;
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
  const [branding, setBranding] = useState(() => currentLoad()?.branding ?? null);

  useEffect(() => {
    const load = currentLoad() ?? beginLoad();
    void load.done.then(() => {
      if (load === currentLoad()) setBranding(load.branding);
    });
  }, []);

  return branding;
}
