// Tells a user who is in another app of the document that has come last. One notice stands for all, so
// that those that say who is in keep their place.
import { useEffect } from 'react';
import { arrivedDocuments } from '#/files/phone/keptDocuments';
import { translate } from '#/i18n/i18n';
import { isAppActive, onAppActiveChange } from '#/platform/device/appState';
import {
  createQuietChannel,
  postNotice,
  withdrawNotice,
} from '#/platform/notifications/notifications';
import { SESSION_EVENTS_CHANNEL_ID, SESSION_EVENTS_CHANNEL_NAME } from '#/push/channels';

const CHANNEL = { id: SESSION_EVENTS_CHANNEL_ID, name: SESSION_EVENTS_CHANNEL_NAME, popsUp: false };

export function useArrivalNotice(): void {
  useEffect(() => {
    let posted: Promise<string | null> = Promise.resolve(null);
    const replace = (post: () => Promise<string | null>) => {
      posted = posted
        .then((former) => (former === null ? undefined : withdrawNotice(former)))
        .then(post)
        .catch((error) => {
          console.warn('[HOST] notice of a document:', error);
          return null;
        });
    };
    const stopListening = arrivedDocuments.subscribe(() => {
      const [latest] = arrivedDocuments.get();
      if (!latest || isAppActive()) return;
      replace(async () => {
        await createQuietChannel(CHANNEL);
        const title = translate('host.receive.title');
        return postNotice({ channelId: CHANNEL.id, title, body: latest.name, data: {} });
      });
    });
    const stopWatching = onAppActiveChange((active) => active && replace(async () => null));
    return () => {
      stopListening();
      stopWatching();
    };
  }, []);
}
