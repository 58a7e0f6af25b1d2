// Makes a client station of the account an ordinary machine again.
import { apiFetch } from '#/api/apiClient';

export async function removeClientStationMode(id: string): Promise<void> {
  await apiFetch(`/machines/${encodeURIComponent(id)}/client-station`, { method: 'DELETE' });
}
