// The link in a sign-in mail, and the one-time token that it carries.
import { API_URL, SITE_URL } from '#/build/endpoints';

const SIGN_IN_PATH = '/magic-link/app';
const LINK = /^([a-z][a-z0-9+.-]*):\/\/([^/?#]+)([^?#]*)(?:\?([^#]*))?(?:#.*)?$/is;

function authorityOf(address: string): string | undefined {
  return LINK.exec(address)?.[2]?.toLowerCase();
}

/** Whose links are ours. */
const appLinkHosts: readonly string[] = [
  ...new Set([API_URL, SITE_URL].flatMap((address) => authorityOf(address) ?? [])),
];

function decoded(value: string): string | null {
  try {
    return decodeURIComponent(value.replace(/\+/g, ' '));
  } catch {
    return null;
  }
}

export function extractAppMagicLinkToken(
  link: string | null | undefined,
  hosts: string | readonly string[] = appLinkHosts,
): string | null {
  const accepted = [hosts].flat().map((host) => host.toLowerCase());
  const [, scheme = '', authority = '', path = '', query = ''] =
    LINK.exec(link?.trim() ?? '') ?? [];
  if (scheme.toLowerCase() !== 'https' || !accepted.includes(authority.toLowerCase())) return null;
  // Without the look back, a link of very many slashes would hold the app still for minutes.
  if (path.replace(/(?<!\/)\/+$/, '') !== SIGN_IN_PATH) return null;
  const parameter = query.split('&').find((piece) => piece.split('=')[0] === 'token');
  return decoded(parameter?.slice('token='.length) ?? '')?.trim() || null;
}

/** A link signs in only where an account can, and only when none is. */
export function magicLinkDecision({
  authenticated,
  accountMode,
}: {
  authenticated: boolean;
  accountMode: boolean;
}): 'login' | 'ignore' {
  return accountMode && !authenticated ? 'login' : 'ignore';
}
