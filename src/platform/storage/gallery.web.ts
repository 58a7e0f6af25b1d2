// A browser has no gallery: images go where its downloads go.

import { standIn } from '../modules/standIns';
import { download } from './browserDownload';

export async function saveToGallery(name: string, image: Uint8Array<ArrayBuffer>): Promise<void> {
  standIn('Gallery').use(`save ${name}`);
  download(new Blob([image]), name);
}
