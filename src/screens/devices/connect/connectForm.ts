// What the connect panel holds, and the rules of its fields.
import { latinDigits } from '#/common/latinDigits';
import { ID_LENGTH, withoutBlanks } from './connectCodes';

export type ConnectForm = {
  /** The client ID. */
  hostId: string;
  /** It was typed here, not kept from the last machine or picked. */
  isTyped: boolean;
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
  isTyped: false,
  open: null,
  password: '',
  passwordShown: false,
  guestCode: '',
  error: null,
  busy: false,
  toolsOnly: false,
};

/** What typing in the ID field makes of it. An ID that nobody typed gives way to the first digits that
 * are added to it, wherever in it the caret stood. */
export function typeId(
  { hostId, isTyped }: Pick<ConnectForm, 'hostId' | 'isTyped'>,
  text: string,
): Pick<ConnectForm, 'hostId' | 'isTyped'> {
  // An ID may come with hyphens, or with words before it.
  const digits = latinDigits(text).replace(/\D/g, '');
  const id = digits && digits.length % ID_LENGTH === 0 ? digits : withoutBlanks(text);
  const added = id.length - hostId.length;
  let caret = 0;
  while (caret < hostId.length && id[caret] === hostId[caret]) caret += 1;
  const isAddition = added > 0 && id.endsWith(hostId.slice(caret));
  const next = !isTyped && isAddition ? id.slice(caret, caret + added) : id;
  return { hostId: next.slice(0, ID_LENGTH), isTyped: true };
}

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
