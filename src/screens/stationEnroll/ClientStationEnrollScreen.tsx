// Makes this device a client station, by the technician's code typed or scanned. Nobody is told of
// success: the app changes its mode, and this screen goes with the old one.
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { getStableClientId } from '#/api/clientId';
import { type TextKey, useTexts } from '#/i18n/i18n';
import { deviceName, modelName, osVersion } from '#/platform/device/deviceFacts';
import { enrollClientStation, StationError, type StationErrorCode } from '#/station/enrollment';
import { formatEnrollmentCode, parseClientStationQrPayload } from '#/station/enrollmentCode';
import { BrandMark } from '#/ui/BrandMark';
import { ErrorLine } from '#/ui/ErrorLine';
import { Field } from '#/ui/Field';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { QrScanner } from '#/ui/QrScanner';
import { space } from '#/ui/theme';
import { SENDS } from '../shared/enterKey';
import { FormCard, OutcomeLine, Paragraph, VERBATIM } from '../shared/Form';
import { FormPage } from '../shared/FormPage';
import { useQrScanner } from '../shared/useQrScanner';
import { useRequest } from '../shared/useRequest';

const ERROR_KEYS: Record<StationErrorCode, TextKey> = {
  CODE_FORMAT: 'clientStation.errCodeFormat',
  CODE_INVALID: 'clientStation.errCodeInvalid',
  CLIENT_ID_TAKEN: 'clientStation.errClientIdTaken',
  RATE_LIMITED: 'clientStation.errRateLimited',
  SERVER_ERROR: 'clientStation.errServer',
  NETWORK: 'clientStation.errNetwork',
  STILL_ENROLLED: 'clientStation.stillEnrolled',
  NOT_TECHNICIAN: 'clientStation.errServer',
};

async function enrollThisDevice(code: string): Promise<void> {
  const clientId = await getStableClientId();
  await enrollClientStation(code, { clientId, hostname: deviceName || modelName, osVersion });
}

export function ClientStationEnrollScreen({ onBack }: { onBack: () => void }) {
  const t = useTexts();
  const [text, setText] = useState('');
  const { busy, outcome, run } = useRequest();
  const enroll = (code: string) =>
    run(
      () => enrollThisDevice(code),
      (error) => ERROR_KEYS[error instanceof StationError ? error.code : 'SERVER_ERROR'],
    );
  const isRegistered =
    outcome !== null && 'error' in outcome && outcome.error === ERROR_KEYS.CLIENT_ID_TAKEN;
  const scanner = useQrScanner(parseClientStationQrPayload, (code) => {
    setText(formatEnrollmentCode(code));
    enroll(code);
  });

  return (
    <FormPage title={t('clientStation.enrollTitle')} onBack={onBack}>
      <View style={styles.mark}>
        <BrandMark size={64} />
      </View>
      <FormCard>
        <Paragraph>{t('clientStation.enrollIntro')}</Paragraph>
        <Field
          {...VERBATIM}
          {...SENDS}
          autoCapitalize="characters"
          label={t('clientStation.codeLabel')}
          placeholder="XXXX-XXXX-XXXX-XXXX"
          value={text}
          onChangeText={setText}
          onSubmitEditing={() => enroll(text)}
          maxLength={40}
          editable={!busy}
        />
        {isRegistered ? (
          <>
            {/* Most often it is its user's own account, which nobody else can take it from. */}
            <ErrorLine text={`${t('host.idOwnedTitle')}\n${t('host.idOwnedBody')}`} />
            <Paragraph>{t(ERROR_KEYS.CLIENT_ID_TAKEN)}</Paragraph>
          </>
        ) : (
          <OutcomeLine outcome={outcome} />
        )}
        <PrimaryButton
          icon="checkmark-circle-outline"
          label={t('clientStation.submit')}
          loading={busy}
          disabled={text.trim() === ''}
          onPress={() => enroll(text)}
        />
        <PrimaryButton
          variant="ghost"
          icon="qr-code-outline"
          label={t('clientStation.scanQr')}
          disabled={busy}
          onPress={scanner.open}
        />
      </FormCard>
      <QrScanner
        visible={scanner.isOpen}
        hint={t('clientStation.qrHint')}
        onRead={scanner.read}
        onClose={scanner.close}
      />
    </FormPage>
  );
}

const styles = StyleSheet.create({
  mark: { alignItems: 'center', paddingTop: space.md },
});
