// What a host announces of how it comes back after a restart, and what follows from that.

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
