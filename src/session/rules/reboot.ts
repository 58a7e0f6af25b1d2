// Restarting the remote machine from afar.

/** How long the banner says that a restart was asked for. */
export const REBOOT_NOTICE_MS = 12_000;

/** The host's announcements; null until it has made one. */
export type HostAnnouncements = {
  rebootCapable: boolean;
  hostAutoAccept: boolean;
  hostAutoLogin: boolean | null;
};

export const NO_ANNOUNCEMENTS: HostAnnouncements = {
  rebootCapable: false,
  hostAutoAccept: false,
  hostAutoLogin: null,
};

/** After a restart, someone on site will have to sign in. */
export function needsSignInOnSite({ hostAutoLogin }: HostAnnouncements): boolean {
  return hostAutoLogin === false;
}

/** A machine that comes back by itself has nobody in front of it to compare a code with. */
export function safetyCodeOffered({ rebootCapable, hostAutoAccept }: HostAnnouncements): boolean {
  return !rebootCapable && !hostAutoAccept;
}
