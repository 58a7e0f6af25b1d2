/*
 * Follows a report that finds no network: it waits, goes out again once there is one, and is given
 * up when the user signs out. The mocked device module stores its listener in `findNetwork`, so
 * the test decides when the network returns.
 */
import { FakeService } from '../../tests/unit/FakeService';
import { setApiToken } from './apiClient';
import { reportScriptExecuted } from './auditLog';

let findNetwork = () => {};
jest.mock('#/platform/device/deviceState', () => ({
  onNetworkFound: (listener: () => void) => {
    findNetwork = listener;
    return () => {
      findNetwork = () => {};
    };
  },
}));

test('what a phone without a network has done is recorded once it has one, for the same user', async () => {
  const call = 'POST /audit-logs/script-executed';
  const service = new FakeService();
  const run = { name: 'Fix', source: 'library', shell: 'powershell', exit: null } as const;
  // Lets pending promise steps run, so that the report has failed and is waiting before the test
  // goes on.
  const settle = () => new Promise(setImmediate);
  service.on(call, 'unreachable');
  setApiToken('mine');
  const reported = reportScriptExecuted(run);
  await settle();
  service.on(call, { status: 204 });
  findNetwork();
  await reported;
  // The listener was removed after the first signal, so this sends nothing more.
  findNetwork();
  expect(service.calls).toEqual([call, call]);

  service.on(call, 'unreachable');
  const late = reportScriptExecuted(run);
  await settle();
  // Clearing the token ends the account's life, which ends the wait; the third call is not
  // repeated.
  setApiToken(null);
  await late;
  expect(service.calls).toHaveLength(3);
});
