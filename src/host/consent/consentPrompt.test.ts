// The prompt, before the eyes of somebody whom a stranger hurries.
import { act, fireEvent, screen, within } from '@testing-library/react-native';
import { holdClock } from '../../../tests/unit/holdClock';
import { viewerOffer } from '../../../tests/unit/native/NativePeer';
import { notices } from '../../../tests/unit/native/nativeNotifications';
import { peers } from '../../../tests/unit/native/nativeWebRtc';
import {
  accept,
  letIn,
  NOTHING,
  setAppState,
  shows,
  startSharing,
  viewerAsks,
  whatLives,
} from '../../../tests/unit/sharedPhone';
import { lastSocket, press, settle } from '../../../tests/unit/wholeApp';

holdClock();

test('a prompt takes no yes that was meant for what showed before it', async () => {
  await startSharing();
  await viewerAsks('ada');
  await viewerAsks('eve');
  await settle(800);
  await press('Accept');
  expect(peers.length).toBe(0);
  await settle(200);
  await press('Accept');
  await press('Accept');
  expect([peers.length, shows('Request from: eve@example.org')]).toEqual([1, true]);

  await setAppState('background');
  await settle(5000);
  await setAppState('active');
  await press('Accept');
  expect(peers.length).toBe(1);
  await accept();
  expect(peers.length).toBe(2);
});

test('however fast one asks after the other, Stop can be reached', async () => {
  await startSharing();
  await letIn('ada');
  await viewerAsks('eve');
  await press('Decline');
  await viewerAsks('bob');
  const prompt = within(screen.getByLabelText('Connection request'));
  await fireEvent.press(prompt.getByRole('button', { name: 'Stop sharing' }));
  await settle(300);
  expect([whatLives(), shows(/Request from/)]).toEqual([NOTHING, false]);
});

test('whoever asks in many names brings up no prompts that flit by', async () => {
  await startSharing();
  notices.shown.clear();
  const asking = new Set<string>();
  await setAppState('background');
  for (let count = 1; count <= 60; count += 1) {
    const request = { viewerId: `v-${count}`, hostId: 'eve', sdp: viewerOffer() };
    await act(async () => lastSocket().arrive('connection:request', request));
    await settle(600);
    if (count === 40) expect(notices.shown.size).toBe(5);
    if (count === 40) await setAppState('active');
    // Those of the first moments have run out, one by one.
    if (count > 55) asking.add(screen.getByText(/Request from/).props.children);
  }
  expect(asking.size).toBe(1);
});

test('one account in many names keeps nobody from asking, and hears one no for all of them', async () => {
  await startSharing();
  for (const name of ['eve', 'bob', 'eve', 'eve', 'eve', 'ada']) {
    const [viewerId, requesterEmail] = [`v-${Math.random()}`, `${name}@example.org`];
    await viewerAsks(name, { viewerId, requesterEmail });
  }
  expect(shows('Request from: eve@example.org')).toBe(true);
  await press('Decline');
  expect(shows('Request from: bob@example.org')).toBe(true);
  await press('Decline');
  expect(shows('Request from: ada@example.org')).toBe(true);
  await press('Decline');
  expect(shows(/Request from/)).toBe(false);
});

test('a yes is for whoever was read, and not for whoever has asked under their ID since', async () => {
  await startSharing();
  await viewerAsks('ada');
  await settle(1000);
  const accept = screen.getByRole('button', { name: 'Accept' });
  const request = { viewerId: 'v-ada', hostId: 'eve', sdp: viewerOffer() };
  await act(async () => {
    lastSocket().arrive('connection:request', request);
    accept.props.onClick();
  });
  await settle();
  expect(peers.length).toBe(0);
});

test('Stop in the prompt is a no to everybody who waits', async () => {
  const service = await startSharing();
  await viewerAsks('ada');
  await viewerAsks('eve');
  const { sent } = lastSocket();
  await press('Stop sharing');
  const declined = ['ada', 'eve'].map((name) => [
    'connection:response',
    expect.objectContaining({ viewerId: `v-${name}`, accepted: false, reason: 'declined' }),
  ]);
  expect(sent.slice(-2)).toEqual(declined);
  expect(service.calls.filter((call) => call === 'POST /sessions/consent')).toHaveLength(2);
});

test("no name that others choose hides or turns round the app's own words", async () => {
  const service = await startSharing();
  const requesterEmail = 'eve@\u202Eexample.org\n\nYour bank';
  await viewerAsks('eve', { brandingOrgId: 'bank', requesterEmail });
  expect(shows('Request from: eve@example.org Your bank')).toBe(true);
  const name = `\u202EYour bank:\n\n\n${'Accept now! '.repeat(20)}`;
  service.last('GET /organizations/bank/branding-public').answer({ status: 200, body: { name } });
  await settle();
  expect(shows('Your bank: Accept now! Accept now! Acce… would like to connect')).toBe(true);
});
