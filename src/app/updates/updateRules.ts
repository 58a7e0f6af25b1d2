// When to look for a new release, and what to say of the one that was found.
import type { ReleaseInfo } from '#/api/releases';
import { APPLICATION_ID } from '#/build/edition';

const UPDATE_CHECK_INTERVAL_MS = 21_600_000;
const PLAY_STORE_URL = `market://details?id=${APPLICATION_ID}`;

type Version = { major: number; minor: number; patch: number };

type UpdateVerdict = 'unknown' | 'update-required' | 'update-available' | 'up-to-date';

export type UpdateBannerInfo = { kind: 'required' | 'available'; latest: string };

const VERSION = /^(0|[1-9][0-9]*)\.(0|[1-9][0-9]*)\.(0|[1-9][0-9]*)$/;

function parseVersion(text: string): Version | null {
  const parts = VERSION.exec(text);
  return parts
    ? { major: Number(parts[1]), minor: Number(parts[2]), patch: Number(parts[3]) }
    : null;
}

function compareVersions(a: Version, b: Version): -1 | 0 | 1 {
  const difference = a.major - b.major || a.minor - b.minor || a.patch - b.patch;
  if (difference === 0) return 0;
  return difference < 0 ? -1 : 1;
}

export function updateVerdict(current: string, release: ReleaseInfo | null): UpdateVerdict {
  const own = parseVersion(current);
  const latest = parseVersion(release?.latest ?? '');
  const minimum = parseVersion(release?.minimum ?? '');
  if (!own || !latest || !minimum) return 'unknown';
  if (compareVersions(own, minimum) < 0) return 'update-required';
  return compareVersions(own, latest) < 0 ? 'update-available' : 'up-to-date';
}

export function shouldCheck({
  lastCheckedAt,
  now,
  inSession,
}: {
  lastCheckedAt: number | undefined;
  now: number;
  inSession: boolean;
}): boolean {
  if (inSession) return false;
  if (lastCheckedAt === undefined || !Number.isFinite(lastCheckedAt)) return true;
  // A time to come means that the clock went back.
  return lastCheckedAt > now || now - lastCheckedAt >= UPDATE_CHECK_INTERVAL_MS;
}

export function bannerFor({
  verdict,
  latest,
  dismissedVersion,
}: {
  verdict: UpdateVerdict;
  latest: string;
  dismissedVersion: string | undefined;
}): UpdateBannerInfo | null {
  if (!parseVersion(latest)) return null;
  if (verdict === 'update-required') return { kind: 'required', latest };
  if (verdict !== 'update-available' || dismissedVersion === latest) return null;
  return { kind: 'available', latest };
}

export function updateUrlFor(downloadUrl: string | null, fromStore: boolean): string | null {
  return fromStore ? PLAY_STORE_URL : downloadUrl;
}
