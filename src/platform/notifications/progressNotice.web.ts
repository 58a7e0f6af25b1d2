// A browser shows a transfer's progress where it can be seen from another tab: in the page's title.
import type { AppModules } from '../modules/appModules';
import { standIn } from '../modules/standIns';

let ownTitle: string | null = null;

async function show(title: string, text: string): Promise<void> {
  standIn('TransferNotice').use(`show ${title}: ${text}`);
  ownTitle ??= document.title;
  document.title = `${text} · ${title}`;
}

export const progressNotice: AppModules['TransferSync'] = {
  start: (_channelName, title, text) => show(title, text),
  update: show,
  async stop() {
    document.title = ownTitle ?? document.title;
    ownTitle = null;
    standIn('TransferNotice').use('stop');
  },
};
