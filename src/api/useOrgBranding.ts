// The branding that the signed-in user sees: that of the first organisation that has any.
import { useEffect, useState } from 'react';
import { Timer } from '#/common/Timer';
import { accountLife } from './accountLife';
import { apiGetOrganizations, fetchPublicBranding } from './organizations';

export type OrgBranding = {
  name: string;
  /** An image data URL. */
  logo: string | null;
  colorPrimary: string | null;
};

type Load = {
  life: AbortSignal;
  done: Promise<void>;
  isDone: boolean;
  branding: OrgBranding | null;
};

/** For so long a screen may wait for a branding that would move what shows already. */
const PATIENCE_MS = 1000;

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
    load.isDone = true;
  };
  const load: Load = {
    life: accountLife(),
    done: findBranding().then(keep, () => keep(null)),
    isDone: false,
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

/** Asks for the branding, and tells when a screen that shows it need no longer wait. */
export function useOrgBrandingAwaited(): boolean {
  const [isAwaited, setAwaited] = useState(() => currentLoad()?.isDone ?? false);

  useEffect(() => {
    const patience = new Timer();
    const goOn = () => setAwaited(true);
    patience.start(PATIENCE_MS, goOn);
    void (currentLoad() ?? beginLoad()).done.then(goOn);
    return () => patience.stop();
  }, []);

  return isAwaited;
}
