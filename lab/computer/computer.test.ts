import { deepStrictEqual, match, notDeepStrictEqual, ok, strictEqual } from 'node:assert/strict';
import { test } from 'node:test';
import { setTimeout as pause } from 'node:timers/promises';
import { eventually } from './TestViewer.ts';
import { clientId, computer, connected, seen, signalling, viewer } from './underTest.ts';

test('what a viewer types, presses and scrolls shows on the desktop', async () => {
  const { places } = await computer.look();
  const here = (name: string) => places[name] ?? { x: 0, y: 0 };
  const ada = await connected();
  ada.click(here('Notes'));
  ada.type('hello');
  ada.press(16, 49);
  ada.click(here('Press here'));
  ada.click(here('Press here'));
  ada.click(here('Press here'), 'Right');
  ada.click(here('Deliveries'));
  ada.input('mouse_wheel', { delta: -240 });
  const sight = await seen(({ firstRows }) => firstRows.Deliveries);
  strictEqual(sight.texts.Notes, 'hello!');
  deepStrictEqual(sight.presses['Press here'], { left: 1, double: 1, right: 1 });
  strictEqual(sight.firstRows.Deliveries, 6);

  ada.input('key_down', { keyCode: 17 });
  ada.input('mouse_down', { button: 'Left' });
  await seen(({ heldKeys, heldButtons }) => heldKeys.length + heldButtons.length === 2);
  ada.leave();
  await seen(({ heldKeys, heldButtons }) => heldKeys.length + heldButtons.length === 0);
});

test('what a viewer said last is heard, though word of its leaving comes first', async () => {
  const ada = await connected();
  for (let said = 0; said < 300; said += 1) ada.say('hid', { type: 'chatter' });
  ada.say('hid', { type: 'farewell' });
  ada.tell('session:end', { peerId: clientId });
  await seen(({ received }) => JSON.stringify(received).includes('farewell'));
});

test('a connection whose process dies is lost, and nothing else', async () => {
  const [ada, bob] = [await connected('v-1'), await connected('v-2')];
  ada.say('hid', { type: 'clipboard', text: 'kept' });
  ada.input('key_down', { keyCode: 17 });
  await seen(({ heldKeys }) => heldKeys.length === 1);
  await computer.order({ name: 'crashConnection', viewerId: 'v-1' });
  const sight = await seen(({ viewers, crashes }) => viewers.length === 1 && crashes > 0);
  deepStrictEqual([sight.heldKeys, sight.clipboard, sight.online], [[], 'kept', true]);
  bob.say('hid', { type: 'list_displays' });
  await bob.hears('hid', 'displays');
  await ada.connect(clientId);
});

test('a viewer that only looks on changes nothing', async () => {
  const { places, clipboard } = await computer.look();
  const ada = await connected();
  ada.say('hid', { type: 'view_only', on: true });
  const { x, y } = places.Notes ?? { x: 0, y: 0 };
  ada.click({ x, y });
  ada.say('hid', { type: 'clipboard', text: 'secret' });
  ada.say('hid', { type: 'list_displays' });
  await ada.hears('hid', 'displays');
  const after = await computer.look();
  strictEqual(after.clipboard, clipboard);
  notDeepStrictEqual(after.pointer, { displayId: 1, x, y });
});

test('each display has its own size and picture', async () => {
  const ada = await connected();
  const sizes = () => {
    const frame = ada.bytes.video?.at(-1);
    if (!frame) return undefined;
    const header = new DataView(frame.buffer);
    return `${header.getUint32(4, true)}×${header.getUint32(8, true)}`;
  };
  await eventually(() => sizes() === '1920×1080');
  ada.say('hid', { type: 'select_display', displayId: 2 });
  await eventually(() => sizes() === '1280×1024');
  strictEqual((await ada.hears('hid', 'displays')).currentId, 2);
});

test('a session with a media track survives a new transport, and keeps its safety code', async () => {
  await computer.change({ picture: 'track' });
  const ada = await connected();
  const code = async () => (await computer.look()).viewers[0]?.safetyCode;
  const before = await code();
  match(String(before), /^(\d{5} ){5}\d{5}$/);
  await ada.restartTransport(clientId);
  ada.say('hid', { type: 'list_displays' });
  await ada.hears('hid', 'displays');
  strictEqual(await code(), before);
  await computer.change({ picture: 'frames' });
});

test('the person at the computer lets viewers in or not', async () => {
  await computer.change({ autoAccept: false, consent: 'refuse' });
  const ada = viewer();
  await ada.ask(clientId);
  strictEqual((await ada.event('connection:refused')).reason, 'declined');

  await computer.change({ consent: 'wait' });
  await ada.ask(clientId);
  await seen(({ asking }) => asking.includes('v-1'));
  ada.tell('session:end', { peerId: clientId });
  await seen(({ asking }) => asking.length === 0);
  await ada.ask(clientId);
  await seen(({ asking }) => asking.includes('v-1'));
  const entering = eventually(() => ada.heard.hid?.[0]);
  await computer.order({ name: 'decide', answer: 'accepted' });
  await entering;
  strictEqual((await ada.event('connection:response')).accepted, true);
});

test('a locked computer is reached at its sign-in screen, and opened from there', async () => {
  const ada = await connected();
  ada.say('hid', { type: 'view_only', on: false });
  ada.tell('presence:subscribe', { clientId });
  ada.input('lock_workstation');
  strictEqual((await ada.hears('hid', 'session_locked')).preloginAvailable, true);
  await ada.event('host:superseded');
  // Nobody could let the viewer in now, so it just returns.
  await computer.change({ autoAccept: false, consent: 'refuse' });
  await ada.connect(clientId);
  strictEqual((await ada.hears('hid', 'prelogin_accounts')).preselect, 'robin');
  ada.say('hid', { type: 'unlock-credential', username: 'robin', password: 'wrong' });
  strictEqual((await ada.hears('hid', 'unlock-credential-ack')).ok, false);
  ada.type('quiet-harbour');
  ada.press(13);
  await seen(({ locked }) => !locked);
  await eventually(() => ada.events.filter(({ event }) => event === 'host:superseded')[1]);
  await ada.connect(clientId);
  await ada.hears('hid', 'input_secure');
  ok(!ada.heard.hid?.some(({ type }) => type === 'prelogin_host'));
});

test('a computer that is off the network stays off while it locks', async () => {
  await computer.order({ name: 'goOffline' });
  strictEqual((await computer.order({ name: 'lock' })).online, false);
  await computer.order({ name: 'goOnline' });
  await computer.order({ name: 'unlock' });
});

test('a restart takes the computer away and brings it back fresh', async () => {
  const ada = await connected();
  ada.tell('presence:subscribe', { clientId });
  ada.type('gone after the restart');
  ada.say('hid', { type: 'reboot', safeMode: false });
  await ada.event('client:offline');
  const { starts, texts } = await seen(({ starts, online }) => starts === 2 && online);
  deepStrictEqual([starts, texts.Notes], [2, '']);
  await ada.connect(clientId);
});

test('a program asks for an administrator, and viewers may answer', async () => {
  const ada = await connected();
  const { places } = await computer.look();
  for (const elevation of ['optin_disabled', 'works'] as const) {
    await computer.change({ elevation });
    ada.heard = {};
    ada.click(places['Change settings…'] ?? { x: 0, y: 0 });
    await eventually(() => ada.heard.hid?.find(({ active }) => active === true));
    ada.input('approve_uac');
    const result = await ada.hears('hid', 'approve_uac_result');
    deepStrictEqual(
      [result.ok, result.reason],
      elevation === 'works' ? [true, undefined] : [false, elevation],
    );
    if (elevation !== 'works') ada.input('decline_uac');
    await eventually(
      () => ada.heard.hid?.findLast(({ type }) => type === 'secure_active')?.active === false,
    );
  }
});

test('the command line shows what is typed and what it gives', async () => {
  const ada = await connected();
  const screen = () =>
    (ada.heard.term ?? [])
      .map(({ d }) => Buffer.from(String(d ?? ''), 'base64').toString())
      .join('');
  const enter = (text: string) =>
    ada.say('term', { t: 'in', d: Buffer.from(text).toString('base64') });
  ada.say('term', { t: 'open', cols: 61, rows: 20 });
  await eventually(() => screen() === '\x1b[6n');
  enter('\x1b[1;1R');
  enter('cd Docu');
  enter('ments\rmode\rping lab\r');
  await eventually(() => screen().includes('Reply from lab'));
  match(screen(), /Users\\Robin\\Documents>mode\r\nLines: 20\r\nColumns: 61/);
  enter('\x03');
  enter('ecko ok\x1b[D\x1b[D\x1b[D\x1b[D\x7fh\r');
  await eventually(() => screen().endsWith('\r\nok\r\n\r\nC:\\Users\\Robin\\Documents>'));
  enter('exit 3\r');
  strictEqual((await ada.hears('term', 'exit')).code, 3);
});

test('tools get answers, a refusal or nothing, as the test decides', async () => {
  const ada = await connected();
  const script = 'Restart-Service Spooler -Force\nWrite-Output "done"\nexit 2';
  const run = { type: 'run_approved_script', shell: 'powershell', script };
  ada.say('hid', { ...run, requestId: 'run-1' });
  const result = await ada.hears('hid', 'run_script_result');
  deepStrictEqual([result.requestId, result.exit, result.stdout], ['run-1', 2, 'done']);
  ada.say('procs', { t: 'list_svcs' });
  const piece = await ada.hears('procs', 'frag');
  await eventually(() => ada.heard.procs?.length === piece.total);
  const whole = (ada.heard.procs ?? []).map(({ data }) => data).join('');
  ok(JSON.parse(whole).list.length > 10);

  await computer.change({ answers: 'refuse' });
  ada.say('hid', { ...run, type: 'collect_telemetry', requestId: 'tele-1' });
  match(String((await ada.hears('hid', 'telemetry_result')).error), /refuses/);
  await computer.change({ answers: 'none' });
  ada.say('hid', { type: 'collect_inventory', requestId: 'inv-1' });
  await pause(200);
  ok(!ada.heard.hid?.some(({ type }) => type === 'inventory_report'));
});

test('drawings reach the other viewers, and late ones too, but no laser', async () => {
  const draw = (kind: string, id: string) => {
    return { type: 'annotation', kind, id, points: [{ x: 0.5, y: 0.5 }], viewerId: 'v-9', ts: 1 };
  };
  const [ada, bob] = [await connected('v-1'), await connected('v-2')];
  ada.say('annot', draw('arrow', 'a'));
  bob.say('annot', draw('arrow', 'b'));
  bob.say('annot', draw('laser', 'c'));
  await eventually(() => ada.heard.annot?.length === 2);
  deepStrictEqual(
    ada.heard.annot?.map(({ viewerId }) => viewerId),
    ['v-2', 'v-2'],
  );
  const late = await connected('v-3');
  await eventually(() => late.heard.annot?.length === 2);
  deepStrictEqual(late.heard.annot?.map(({ id }) => id).sort(), ['a', 'b']);
  bob.leave();
  await eventually(() => late.heard.annot?.[2]?.kind === 'clear');
});

test('a pulled cable loses the packets of one viewer, until it is mended', async () => {
  const network = signalling.layCable();
  const [ada, bob] = [await connected('v-1'), await connected('v-2')];
  const mend = network.losePackets('v-1');
  ada.say('hid', { type: 'clipboard', text: 'delayed' });
  bob.say('hid', { type: 'list_displays' });
  await bob.hears('hid', 'displays');
  await pause(300);
  ok((await computer.look()).clipboard !== 'delayed');
  mend();
  await seen(({ clipboard }) => clipboard === 'delayed');
});
