// A browser has no gallery: its stand-in keeps a copy among the pictures and hands that to the
// browser's downloads.
import { standIn } from '../modules/standIns';
import { PICTURES } from './browserAddresses';
import { download } from './browserDownload';
import { fileAt } from './browserFiles';
import { copyToFile, createDocument, makeFolder } from './disk';

export async function askToAddToGallery(): Promise<boolean> {
  const { mood } = standIn('Gallery');
  return mood !== 'absent' && mood !== 'refuses';
}

export async function addToGallery(uri: string): Promise<void> {
  const { name, type } = await fileAt(uri);
  standIn('Gallery').use(`save ${name}`);
  if (!(await askToAddToGallery())) throw new Error('The gallery refuses');
  await makeFolder(PICTURES);
  const copy = await createDocument(PICTURES, name, type);
  await copyToFile(uri, copy);
  download(await fileAt(copy), name);
}
