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

function qrPicture(text: string): string {
  const modules = toQR(text);
  const side = Math.sqrt(modules.length);
  const dark = Array.from(modules, (isDark, at) =>
    isDark ? `M${(at % side) + 4} ${Math.floor(at / side) + 4}h1v1h-1z` : '',
  );
  const svg =
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${side + 8} ${side + 8}">` +
    `<path fill="#fff" d="M0 0h${side + 8}v${side + 8}H0z"/><path d="${dark.join('')}"/></svg>`;
  return `data:image/svg+xml;base64,${Buffer.from(svg).toString('base64')}`;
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

    route('POST', '/auth/2fa/setup', signedIn, (_, { account }) => {
      const secret = makeTotpSecret();
      account.offeredSecret = secret;
      const label = encodeURIComponent(`Tresolva:${account.email}`);
      const link = `otpauth://totp/${label}?secret=${secret}&issuer=Tresolva`;
      return { qrCodeUrl: qrPicture(link), secret };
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
