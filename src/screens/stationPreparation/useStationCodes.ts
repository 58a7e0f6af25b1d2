// The code that was just made, and those that still wait to be used.
import { useState } from 'react';
import type { TextKey } from '#/i18n/i18n';
import { useAccountRead } from '../shared/useAccountRead';
import { useRequest } from '../shared/useRequest';
import {
  type ClientStationCode,
  type CodeErrorCode,
  createClientStationCode,
  listClientStationCodes,
  revokeClientStationCode,
  toClientStationCodeError,
} from './stationCodes';

const ERROR_KEYS: Record<CodeErrorCode, TextKey> = {
  NOT_AUTHENTICATED: 'clientStation.errGeneric',
  TOO_MANY_CODES: 'clientStation.errTooMany',
  ORG_FORBIDDEN: 'clientStation.errOrgForbidden',
  NOT_FOUND: 'clientStation.errGeneric',
  NETWORK: 'clientStation.errNetwork',
  UNKNOWN: 'clientStation.errGeneric',
};

export function useStationCodes() {
  const pending = useAccountRead(listClientStationCodes, []);
  const [made, setMade] = useState<ClientStationCode | null>(null);
  const [revokeError, setRevokeError] = useState<TextKey | null>(null);
  const { busy, outcome, run } = useRequest();

  const create = (label: string, organizationId: string) =>
    run(
      () => createClientStationCode(label, organizationId).then(setMade).finally(pending.reload),
      (error) => ERROR_KEYS[toClientStationCodeError(error).code],
    );

  /** A code that may still let a device in never looks as if it were revoked. */
  const revoke = async (id: string) => {
    setRevokeError(null);
    const refusal = await revokeClientStationCode(id).then(
      () => null,
      (error: unknown) => toClientStationCodeError(error).code,
    );
    if (refusal === null || refusal === 'NOT_FOUND') {
      setMade((shown) => (shown?.id === id ? null : shown));
      pending.amend((codes) => codes.filter((code) => code.id !== id));
    } else {
      setRevokeError(ERROR_KEYS[refusal === 'NETWORK' ? refusal : 'UNKNOWN']);
    }
    pending.reload();
  };

  return { made, pending: pending.value, busy, outcome, revokeError, create, revoke };
}
