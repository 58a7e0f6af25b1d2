// Reads, edits and saves the branding of one organisation. A save replaces all that is stored, so
// nothing can be edited before that has been read.
import { useEffect, useRef, useState } from 'react';
import {
  apiDeleteOrgBranding,
  apiGetPublicBranding,
  apiSetOrgBranding,
  clearBrandingCache,
} from '#/api/organizations';
import { clearOrgBrandCache } from '#/api/useOrgBranding';
import { Epoch } from '#/common/Epoch';
import type { TextKey } from '#/i18n/i18n';
import { refusalStatus } from '../../shared/useRequest';
import { pickLogo } from '../logo/pickLogo';
import type { OrganizationFormProps } from '../organizations/OrganizationCard';
import { type BrandingDraft, draftOf, updateOf, withLogo } from './brandingDraft';

/**
 * Only a refusal with status 403 is told as a matter of role. Every other failure, also one that
 * refusalStatus reads no 403 from, gives the generic text.
 */
function failureText(error: unknown): TextKey {
  return `branding.settings.${refusalStatus(error) === 403 ? 'errRole' : 'errGeneric'}`;
}

export function useBranding({ orgId, request: { busy, tell, run } }: OrganizationFormProps) {
  const [reading, setReading] = useState<'runs' | 'failed' | 'done'>('runs');
  const [draft, setDraft] = useState(() => draftOf(null));
  const [isPreparingLogo, setPreparingLogo] = useState(false);
  // Shared by the read and the pick. Each takes its own isCurrent before it waits, and asks it
  // before an answer may touch the draft.
  const [waits] = useState(() => new Epoch());
  // A ref and not state, since a second tap can come before the next render and must already find
  // it set.
  const isPicking = useRef(false);

  useEffect(() => () => waits.end(), [waits]);
  useEffect(() => {
    // Setting 'runs' again, as readAgain does, is what restarts this effect. Both outcomes leave
    // that state, so one change to it asks the service once.
    if (reading !== 'runs') return;
    const isCurrent = waits.begin();
    apiGetPublicBranding(orgId).then(
      (stored) => {
        if (!isCurrent()) return;
        setDraft(draftOf(stored));
        setReading('done');
      },
      () => isCurrent() && setReading('failed'),
    );
  }, [orgId, reading, waits]);

  // Merges into the draft held at that moment, so an answer that comes late does not undo what was
  // typed meanwhile.
  const amend = (change: Partial<BrandingDraft>) => setDraft((held) => ({ ...held, ...change }));
  const edit = (change: Partial<BrandingDraft>) => {
    tell(null);
    amend(change);
  };

  const pick = async () => {
    // Android refuses a second picker while the first is on its way.
    if (isPicking.current) return;
    isPicking.current = true;
    // The colours proposed for the earlier logo go, and so does the last message, before the
    // picker opens.
    edit({ suggestion: null });
    const isCurrent = waits.begin();
    // A rejection becomes a value here, so the two resets below run after a failure as well and
    // the form does not stay locked.
    const logo = await pickLogo(() => setPreparingLogo(true)).catch(() => 'unusable' as const);
    isPicking.current = false;
    setPreparingLogo(false);
    if (!logo || !isCurrent()) return;
    if (logo === 'unusable') return tell({ error: 'branding.settings.errBadType' });
    setDraft((held) => withLogo(held, logo));
    // Rounded up, so 1025 bytes are told as 2 KB.
    const values = { kb: Math.ceil(logo.bytes / 1024) };
    tell(logo.wasResized ? { notice: 'branding.settings.logoResizedNotice', values } : null);
  };

  const changed = (notice: TextKey) => {
    clearBrandingCache();
    clearOrgBrandCache();
    tell({ notice });
  };
  const save = () => {
    // Null stops the save before any request. A draft with all fields empty gives an object
    // without keys, which is still sent.
    const update = updateOf(draft);
    if (!update) return tell({ error: 'branding.settings.errBadColor' });
    run(async () => {
      await apiSetOrgBranding(orgId, update);
      changed('branding.settings.savedNotice');
    }, failureText);
  };
  const remove = () =>
    run(async () => {
      await apiDeleteOrgBranding(orgId);
      amend({ logo: '', primary: '', secondary: '' });
      changed('branding.settings.deletedNotice');
    }, failureText);

  return {
    draft,
    isReading: reading === 'runs',
    isUnreadable: reading === 'failed',
    isPreparingLogo,
    isLocked: reading !== 'done' || busy || isPreparingLogo,
    readAgain: () => setReading('runs'),
    edit,
    pick: () => void pick(),
    save,
    remove,
  };
}
