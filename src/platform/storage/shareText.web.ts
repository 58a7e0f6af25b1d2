// A browser shares a text by handing it to its downloads.
import { download } from './browserDownload';

export async function shareText(message: string): Promise<void> {
  download(new Blob([message], { type: 'text/plain' }), 'shared.txt');
}
