// Lets the user choose a logo among the device's files.
import { ACCEPTED_LOGO_TYPES } from '#/api/organizations';
import { discard } from '#/files/phone/storage';
import { pickDocument } from '#/platform/storage/pickers';
import { type ProcessedLogo, processLogoAsset } from './processLogo';

/** Null when the user cancels. `onChosen` tells that the picker has closed and the work begins. */
export async function pickLogo(onChosen: () => void): Promise<ProcessedLogo | null> {
  const picked = await pickDocument(onChosen, ACCEPTED_LOGO_TYPES);
  if (!picked) return null;
  try {
    return await processLogoAsset(picked.uri, picked.type ?? '', picked.size ?? 0);
  } finally {
    await discard(picked.uri);
  }
}
