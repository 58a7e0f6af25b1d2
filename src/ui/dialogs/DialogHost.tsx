// Draws the dialogs that the app's code asks for. Mounted once, at the root.
import { useSyncExternalStore } from 'react';
import { DialogView } from './DialogView';
import { answerDialog, currentDialog, onDialogChange } from './dialogs';

export function DialogHost() {
  const dialog = useSyncExternalStore(onDialogChange, currentDialog);
  if (!dialog) return null;
  return (
    <DialogView
      key={dialog.id}
      dialog={dialog}
      onAnswer={(button) => answerDialog(dialog.id, button)}
    />
  );
}
