// Questions and notices over whatever shows: any code may ask, `DialogHost` draws. Dialogs that
// come at once wait in a queue.
import { Store } from '#/common/Store';
import { translate } from '#/i18n/i18n';

export type DialogButton = {
  label: string;
  style?: 'cancel' | 'destructive';
  onPress?: () => void;
};

export type Dialog = {
  title: string;
  message?: string;
  /** Without buttons, one "OK". */
  buttons?: readonly DialogButton[];
  /** False when only a button may answer. */
  dismissable?: boolean;
  /** Aborted when whoever asks has gone; the dialog then goes too, unanswered. */
  until: AbortSignal;
};

type WaitingDialog = Dialog & { id: number };

const queue = new Store<readonly WaitingDialog[]>([]);
let lastId = 0;

export function showDialog(dialog: Dialog): void {
  const { until } = dialog;
  if (until.aborted) return;
  lastId += 1;
  const id = lastId;
  until.addEventListener('abort', () => withdraw(id));
  queue.set([...queue.get(), { ...dialog, id }]);
}

function withdraw(id: number): void {
  queue.set(queue.get().filter((waiting) => waiting.id !== id));
}

/** Asks whether to go on; anything but the named action answers no, and so does the end of `until`. */
export function confirmDialog(question: {
  title: string;
  message?: string;
  /** The label of the button that says yes. */
  action: string;
  destructive?: boolean;
  until: AbortSignal;
}): Promise<boolean> {
  const { title, message, action, destructive, until } = question;
  return new Promise((resolve) => {
    if (until.aborted) return resolve(false);
    until.addEventListener('abort', () => resolve(false));
    showDialog({
      title,
      ...(message !== undefined && { message }),
      until,
      buttons: [
        { label: translate('common.cancel'), style: 'cancel', onPress: () => resolve(false) },
        {
          label: action,
          ...(destructive && { style: 'destructive' }),
          onPress: () => resolve(true),
        },
      ],
    });
  });
}

export function buttonsOf(dialog: Dialog): readonly DialogButton[] {
  return dialog.buttons?.length ? dialog.buttons : [{ label: translate('common.ok') }];
}

/**
 * The button that a tap outside, Escape or the back button presses: the cancelling one, or the only
 * one of a notice. Without such a button the dialog waits for an answer.
 */
export function dismissButton(dialog: Dialog): DialogButton | undefined {
  if (dialog.dismissable === false) return undefined;
  const buttons = buttonsOf(dialog);
  const only = buttons.length === 1 && buttons[0]?.style !== 'destructive' ? buttons[0] : undefined;
  return buttons.find(({ style }) => style === 'cancel') ?? only;
}

/** Closes a dialog with one of its buttons. A second answer to the same dialog does nothing. */
export function answerDialog(id: number, button: DialogButton): void {
  if (!queue.get().some((waiting) => waiting.id === id)) return;
  withdraw(id);
  button.onPress?.();
}

export function currentDialog(): WaitingDialog | undefined {
  return queue.get()[0];
}

export const onDialogChange = queue.subscribe;
