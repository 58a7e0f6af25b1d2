import { readHostMessage } from './hidMessages';

const display = { id: 1, width: 1920, height: 1080, is_primary: true };
const account = { username: 'ana', display: 'Ana' };

test.each<[arrived: object, read: object]>([
  [{ type: 'host_info', platform: 'android' }, { platform: 'android' }],
  [{ type: 'host_info', platform: 'beos' }, { platform: 'windows' }],
  [
    { type: 'screen_info', width: 1920, height: 1080 },
    { width: 1920, height: 1080 },
  ],
  [
    { type: 'approve_uac_result', ok: false, reason: 'optin_disabled' },
    { ok: false, reason: 'optin_disabled' },
  ],
  [{ type: 'approve_uac_result', ok: false, reason: 'moon' }, { ok: false }],
  [
    { type: 'black_screen', on: true, error: 'denied' },
    { on: true, error: 'denied' },
  ],
  [{ type: 'black_screen', on: true, error: 'moon' }, { on: true }],
  [{ type: 'posture_state', viewOnly: true, permLevel: 'all' }, { posture: { viewOnly: true } }],
  [{ type: 'posture_state', permLevel: 'full' }, { posture: { permLevel: 'full' } }],
  [{ type: 'prelogin_host', normalClientId: 7 }, {}],
  [
    { type: 'prelogin_accounts', accounts: [account, {}], preselect: 'ana' },
    { accounts: [account], preselect: 'ana' },
  ],
  [
    {
      type: 'prelogin_accounts',
      accounts: [{ username: 'till' }, { username: 'office', display: ' ' }],
    },
    {
      accounts: [
        { username: 'till', display: 'till' },
        { username: 'office', display: 'office' },
      ],
    },
  ],
  [
    { type: 'unlock-credential-ack', ok: 'true', reason: 'bad' },
    { ok: false, reason: 'bad' },
  ],
  [
    { type: 'displays', list: [display, null], currentId: 1 },
    { list: [display], currentId: 1 },
  ],
  [{ type: 'chat', text: '' }, { text: '' }],
  [
    { type: 'inventory_report', requestId: 'inv-1', data: { os: 1 } },
    { requestId: 'inv-1', data: '{"os":1}' },
  ],
  [
    { type: 'telemetry_result', requestId: 'tele-1', telemetry: { cpu: 9 } },
    { requestId: 'tele-1', telemetry: '{"cpu":9}' },
  ],
])('%j is read', (arrived, read) => {
  expect(readHostMessage(JSON.stringify(arrived))).toEqual({
    type: 'type' in arrived && arrived.type,
    ...read,
  });
});

test.each([
  ['{'],
  ['null'],
  ['[]'],
  [new ArrayBuffer(4)],
  ['{"type":"constructor"}'],
  ['{"type":"host_info"}'],
  ['{"type":"screen_info","width":1920,"height":"1080"}'],
  ['{"type":"torch_state","on":true}'],
  ['{"type":"posture_state","viewOnly":"yes"}'],
  ['{"type":"displays","list":[],"currentId":"1"}'],
  ['{"type":"chat","text":5}'],
  ['{"type":"telemetry_result","requestId":5}'],
])('%s is no message', (data) => {
  expect(readHostMessage(data)).toBeUndefined();
});
