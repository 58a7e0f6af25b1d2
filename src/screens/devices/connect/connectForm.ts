// What the connect panel holds, and the rules of its two optional fields.
export type ConnectForm = {
  /** The client ID as typed. */
  hostId: string;
  /** The field that is open under the ID; never both. */
  open: 'unattended' | 'guest' | null;
  password: string;
  passwordShown: boolean;
  /** Capitals and digits, without the hyphen. */
  guestCode: string;
  /** Why the service refused what the open field holds. */
  error: string | null;
  /** The service is being asked about a password or a code. */
  busy: boolean;
  /** Connect with the tools alone, without the screen. */
  toolsOnly: boolean;
};

export const EMPTY_FORM: ConnectForm = {
  hostId: '',
  open: null,
  password: '',
  passwordShown: false,
  guestCode: '',
  error: null,
  busy: false,
  toolsOnly: false,
};

/** Opens one of the fields or closes it; either way nothing typed before stays. */
export function toggleField(form: ConnectForm, field: 'unattended' | 'guest'): ConnectForm {
  const { password, passwordShown, guestCode, error } = EMPTY_FORM;
  const open = form.open === field ? null : field;
  return { ...form, open, password, passwordShown, guestCode, error };
}

type ManualConnectMode = 'guest' | 'unattended' | 'plain';

/** An open field that was left empty asks for nothing. */
export function manualConnectMode(fields: {
  showGuestCode: boolean;
  guestCode: string;
  showUnattended: boolean;
  unattendedPassword: string;
}): ManualConnectMode {
  if (fields.showGuestCode && fields.guestCode) return 'guest';
  if (fields.showUnattended && fields.unattendedPassword) return 'unattended';
  return 'plain';
}
