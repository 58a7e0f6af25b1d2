// A browser shares a file by handing it to its downloads.
import { standIn } from '../modules/standIns';
import { download } from './browserDownload';
import { fileAt } from './browserFiles';

export async function shareFile(uri: string): Promise<void> {
  const file = await fileAt(uri);
  standIn('Sharing').use(`share ${file.name}`);
  download(file, file.name);
}
