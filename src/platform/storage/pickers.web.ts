// The browser's own file picker, and a stand-in for the folder picker that chooses without asking.
import { offerPlay, standIn } from '../modules/standIns';
import { treeAddress } from './browserAddresses';
import { folderAt, pickedFiles } from './browserFiles';
import type { PickedDocument } from './diskTypes';

/**
 * Part of each address, so two picks of files with the same name get separate entries in
 * `pickedFiles` and the earlier one stays readable.
 */
let picks = 0;
let folderToChoose = 'Download';

export async function pickDocument(
  onChosen: () => void,
  types = ['*/*'],
): Promise<PickedDocument | null> {
  standIn('FilePicker').use('pick');
  const input = document.createElement('input');
  input.type = 'file';
  input.accept = types.join();
  // Either event ends the wait, and both handlers are in place before the click. After a cancel
  // `files` holds nothing, so the caller gets null and `onChosen` is not called.
  await new Promise((closed) => {
    input.onchange = closed;
    input.oncancel = closed;
    input.click();
  });
  const file = input.files?.[0];
  if (!file) return null;
  onChosen();
  picks += 1;
  const uri = `file:///picked/${picks}/${encodeURIComponent(file.name)}`;
  pickedFiles.set(uri, file);
  return { uri, name: file.name, size: file.size, type: file.type };
}

export async function pickFolder(): Promise<string> {
  const picker = standIn('FolderPicker');
  picker.use('pick');
  if (picker.mood === 'absent' || picker.mood === 'refuses') throw new Error('No folder chosen');
  const tree = treeAddress(folderToChoose);
  await folderAt(tree, true);
  // The slash at the end marks the address as a folder's, as `Entry` asks.
  return `${tree}/`;
}

// The choice holds for every later pick until another is made.
offerPlay('chooseFolder', (folder: string) => {
  folderToChoose = folder;
});
