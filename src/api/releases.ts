// The latest release of this edition, and the oldest that the service still takes.
import { IS_QUICKSUPPORT } from '#/build/edition';
import { asObject, asText, parseJson } from '#/common/json';
import { getApiBaseUrl } from './apiClient';
import { fetchInTime } from './fetchInTime';

type ReleaseVariant = 'main' | 'quicksupport';

export type ReleaseInfo = {
  latest: string;
  minimum: string;
  /** Where to download the latest one. */
  url: string;
};

const CURRENT_VARIANT: ReleaseVariant = IS_QUICKSUPPORT ? 'quicksupport' : 'main';

const LIMIT_MS = 8000;
const WEB_ADDRESS = /^https?:\/\/\S+$/i;

/** Null for whatever is not the release that was asked for. */
export async function fetchLatestRelease(
  variant: ReleaseVariant = CURRENT_VARIANT,
): Promise<ReleaseInfo | null> {
  const query = `platform=mobile&variant=${encodeURIComponent(variant)}`;
  try {
    const url = `${getApiBaseUrl()}/releases/latest?${query}`;
    const response = await fetchInTime(url, {}, LIMIT_MS);
    return response.ok ? readRelease(await response.text(), variant) : null;
  } catch {
    return null;
  }
}

function readRelease(body: string, variant: ReleaseVariant): ReleaseInfo | null {
  const release = asObject(parseJson(body)) ?? {};
  const latest = asText(release.latest);
  const minimum = asText(release.minimum);
  const url = asText(release.url);
  if (release.platform !== 'mobile' || release.variant !== variant) return null;
  if (latest === undefined || minimum === undefined || !url || !WEB_ADDRESS.test(url)) return null;
  return { latest, minimum, url };
}
