// What the user has allowed received files to go to: the gallery, and a folder of their choice.
import { askToAddToGallery } from '#/platform/storage/gallery';
import { ChosenFolder } from './ChosenFolder';

type ReceiveTargets = { media: boolean; safDir: string | null };

const receiveFolder = new ChosenFolder('.zqr_receive_config.json', 'safDir');

export const getSafDir = receiveFolder.get;
export const ensureSafDir = receiveFolder.ensure;
export const changeSafDir = receiveFolder.change;

export const ensureMediaPermission = (): Promise<boolean> => askToAddToGallery().catch(() => false);

export async function ensureReceiveTargets(): Promise<ReceiveTargets> {
  return { media: await ensureMediaPermission(), safDir: await ensureSafDir() };
}
