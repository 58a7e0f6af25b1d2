// Lets a technician in on a client station for a while, where nobody is signed in otherwise.
import { asText } from '../../src/common/json.ts';
import { type Call, mayText, needText, Refusal, type Route, route } from '../web/Router.ts';
import { checkPassword, takeAttempt, takeSecondFactor } from './auth.ts';
import { MINUTE } from './Clock.ts';
import { callersOf } from './identify.ts';
import { addLogin } from './logins.ts';
import { mayManage } from './machines.ts';
import type { Account, Machine } from './records.ts';
import type { World } from './World.ts';

const TECHNICIAN_MS = 15 * MINUTE;

export function stepUpRoutes(world: World): Route[] {
  const { machine: station } = callersOf(world);

  return [
    route('POST', '/auth/step-up', station, async (call, machine) => {
      if (!machine.stationSecretHash) {
        throw refusal(403, 'NOT_A_CLIENT_STATION', 'This is no client station.');
      }
      const attempt = `step-up ${machine.clientId}`;
      takeAttempt(world, attempt, { code: 'STEP_UP_LOCKED' });
      const account = await recognise(call);
      if (!mayManage(world, account, machine)) {
        throw refusal(403, 'STEP_UP_NOT_STATION_OWNER', 'This account does not look after it.');
      }
      // Only now: anybody could sign in with an account of their own between two guesses.
      world.attempts.clear(attempt);
      return letIn(account, machine);
    }),
  ];

  /** The account of whoever stands before the station. One without a password is known by the code
   * of its second factor alone. */
  async function recognise(call: Call): Promise<Account> {
    const email = needText(call, 'email').trim().toLowerCase();
    const password = asText(call.body.password);
    const code = mayText(call, 'code');
    const account = password
      ? await checkPassword(world, email, password).catch((error: unknown) => {
          throw error instanceof Refusal && error.status === 401 ? wrong() : error;
        })
      : world.accountOf(email);
    if (!account || (!password && account.passwordHash)) throw wrong();
    const factor = account.secondFactor;
    if (!password && !factor) throw refusal(403, 'STEP_UP_NO_PASSWORD_SET', 'No password is set.');
    if (factor && !code) {
      throw refusal(401, 'STEP_UP_SECOND_FACTOR_REQUIRED', 'The second factor is needed too.');
    }
    if (factor && code && !takeSecondFactor(factor, code, world.clock.now())) throw wrong();
    return account;
  }

  function letIn({ id, email }: Account, { clientId, name }: Machine) {
    const device = { deviceLabel: name ?? clientId, stationClientId: clientId };
    const login = addLogin(world, id, device, TECHNICIAN_MS);
    const accessToken = world.tokens.issue(
      { kind: 'technician', accountId: id, loginId: login.id, email, stationClientId: clientId },
      id,
      login.id,
      TECHNICIAN_MS,
    );
    return { accessToken, expiresIn: TECHNICIAN_MS / 1000 };
  }
}

function refusal(status: number, code: string, message: string): Refusal {
  return new Refusal(status, message, { code });
}

const wrong = () => refusal(401, 'STEP_UP_INVALID_CREDENTIALS', 'Wrong e-mail, password or code.');
