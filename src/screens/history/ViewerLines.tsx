// Who viewed in a session, and from which device.
import { useTexts } from '#/i18n/i18n';
import { Detail } from '../shared/RecordRow';
import type { SessionHistoryEntry } from './historyApi';
import { sessionViewerDeviceLabel, sessionViewerIdentity } from './historyTexts';

export function ViewerLines({ session }: { session: SessionHistoryEntry }) {
  const t = useTexts();
  const { label, unresolved, current } = sessionViewerIdentity(
    session,
    t('interventions.viewerUnknown'),
  );
  const viewer = t('interventions.viewer', { email: label });
  const remark = unresolved ? 'interventions.viewerUnresolved' : 'interventions.viewerCurrentName';
  const device = sessionViewerDeviceLabel(session);
  return (
    <>
      <Detail
        numberOfLines={2}
        aria-label={current ? `${viewer} — ${t('interventions.viewerCurrentNameHint')}` : undefined}
      >
        {unresolved || current ? `${viewer} (${t(remark)})` : viewer}
      </Detail>
      {device && <Detail numberOfLines={2}>{t(device.key, device.params)}</Detail>}
    </>
  );
}
