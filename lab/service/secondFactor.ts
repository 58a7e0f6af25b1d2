// Switching the second sign-in factor on and off: an authenticator app and its recovery codes.
import { toQR } from 'toqr';
import { needText, Refusal, type Route, route } from '../web/Router.ts';
import { takeSecondFactor } from './auth.ts';
import { callersOf } from './identify.ts';
import { makeTotpSecret, stepOfCode } from './oneTimeCodes.ts';
import type { Account } from './records.ts';
import { digest, makeCode } from './secrets.ts';
import type { World } from './World.ts';

const RECOVERY_CODES = 10;
const QR_MARGIN = 2;
const QR_MODULE_PX = 8;

/** A PNG: a phone's image view shows no SVG. */
async function qrPicture(text: string): Promise<string> {
  const { createCanvas } = await import('@napi-rs/canvas');
  const modules = toQR(text);
  const side = Math.sqrt(modules.length);
  const canvas = createCanvas(
    (side + 2 * QR_MARGIN) * QR_MODULE_PX,
    (side + 2 * QR_MARGIN) * QR_MODULE_PX,
  );
  const pen = canvas.getContext('2d');
  pen.fillStyle = '#fff';
  pen.fillRect(0, 0, canvas.width, canvas.height);
  pen.fillStyle = '#000';
  pen.scale(QR_MODULE_PX, QR_MODULE_PX);
  for (const [at, isDark] of modules.entries()) {
    if (isDark) pen.fillRect((at % side) + QR_MARGIN, Math.floor(at / side) + QR_MARGIN, 1, 1);
  }
  return canvas.toDataURL('image/png');
}

export function secondFactorRoutes(world: World): Route[] {
  const { account: signedIn } = callersOf(world);

  const organizationRequiresIt = (account: Account) =>
    world.organizations.some(
      ({ requiresSecondFactor, members }) =>
        requiresSecondFactor && members.some(({ accountId }) => accountId === account.id),
    );

  return [
    route('GET', '/auth/2fa/status', signedIn, (_, { account }) => ({
      enabled: account.secondFactor !== null,
    })),

    route('POST', '/auth/2fa/setup', signedIn, async (_, { account }) => {
      // Else a new factor would replace the old one without any of its codes.
      if (account.secondFactor) throw new Refusal(409, 'There is a second factor already.');
      const secret = makeTotpSecret();
      account.offeredSecret = secret;
      const label = encodeURIComponent(`Tresolva:${account.email}`);
      const link = `otpauth://totp/${label}?secret=${secret}&issuer=Tresolva`;
      return { qrCodeUrl: await qrPicture(link), secret };
    }),

    route('POST', '/auth/2fa/enable', signedIn, (call, { account }) => {
      const secret = account.offeredSecret;
      if (!secret) throw new Refusal(400, 'Set it up first.');
      const code = needText(call, 'code').trim();
      const lastStep = stepOfCode({ secret, lastStep: 0 }, code, world.clock.now());
      if (lastStep === null) throw new Refusal(400, 'Wrong code.');
      const recoveryCodes = Array.from(
        { length: RECOVERY_CODES },
        () => `${makeCode(5)}-${makeCode(5)}`,
      );
      account.secondFactor = { secret, lastStep, recoveryHashes: recoveryCodes.map(digest) };
      account.offeredSecret = null;
      return { recoveryCodes };
    }),

    route('POST', '/auth/2fa/disable', signedIn, (call, { account }) => {
      if (!account.secondFactor) throw new Refusal(400, 'There is no second factor.');
      if (organizationRequiresIt(account)) {
        const code = 'SECOND_FACTOR_LAST_TOTP';
        throw new Refusal(409, 'An organisation of this account requires it.', { code });
      }
      const code = needText(call, 'code').trim();
      if (!takeSecondFactor(account.secondFactor, code, world.clock.now())) {
        throw new Refusal(400, 'Wrong code.');
      }
      account.secondFactor = null;
    }),
  ];
}
