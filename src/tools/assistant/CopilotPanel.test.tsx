/*
 * Drives the assistant's panel as a technician would, by typing and pressing, and plays the
 * service and the remote device on the other side. A test opens the panel with openAssistant, puts
 * a question with ask, then feeds the service's replies through turn and the device's messages
 * through say. What it checks is the text on screen, the messages posted to the service, what
 * reached the hid channel and the audit reports. Order matters: a reply goes to the last call
 * made, so a turn needs a question or an observation sent before it. The waits matter too, since
 * Approve and Cancel ignore taps that come too soon.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { type ComponentProps, useState } from 'react';
import type { OrgMembership } from '#/api/organizations';
import { asList, asObject } from '#/common/json';
import { holdClock } from '../../../tests/unit/holdClock';
import { buttons, openTool, press, wait } from '../../../tests/unit/openTool';
import { CopilotPanel } from './CopilotPanel';

jest.mock('#/platform/device/appState', () => jest.requireActual('../../../tests/unit/appState'));
holdClock();

const TURN = '/assistant/agent/turn';
const AUDIT = '/audit-logs/script-executed';
/**
 * What the service's format puts after a cut text. It comes on top of the limit: 20,000 characters
 * of telemetry or 9,000 of stderr, then this.
 */
const CUT = '\n… (tronqué)';

const member = (name: string, role = 'owner') => ({ role, organization: { id: name, name } });
const calling = (tool: string, args = {}) => ({ toolCall: { tool, args } });
/**
 * Without a why, the key holds undefined and the script gets the name "Copilote — script proposé".
 */
const proposing = (script: string, why?: string) => calling('run_script', { script, why });

/**
 * The panel does not keep the chosen organisation itself, so this parent does. It starts at null,
 * which makes the panel fall back on the first membership.
 */
function Assistant(given: Omit<ComponentProps<typeof CopilotPanel>, 'chosen' | 'onChoose'>) {
  const [chosen, choose] = useState<OrgMembership | null>(null);
  return <CopilotPanel {...given} chosen={chosen} onChoose={choose} />;
}

/**
 * Two memberships by default, because a single one is drawn as plain text without buttons to
 * press. Null leaves the request for organisations unanswered, for the test to answer itself.
 */
async function openAssistant(memberships: object[] | null = [member('North'), member('South')]) {
  const tool = await openTool((given) => <Assistant {...given} onThreadChange={() => {}} />);
  const answer = async (call: string, body: unknown, status = 200) => {
    await act(() => tool.service.last(call).answer({ status, body }));
    await wait();
  };
  if (memberships) await answer('GET /organizations', memberships);
  return {
    ...tool,
    answer,
    async ask(question = 'Why?') {
      await fireEvent.changeText(screen.getByLabelText('Describe the problem…'), question);
      await press('Diagnose');
    },
    /** Once the card has been seen. */
    async approve() {
      // A press right after the card appears is ignored; a test below shows that 250 ms are not
      // enough.
      await wait(1000);
      await press('Approve');
    },
    // Called without a message, it answers with status 200 and no message, which the assistant has
    // to treat as a failure.
    turn: (message?: object) => answer(`POST ${TURN}`, { message }),
    /** The conversation as it was sent last. */
    sent: () =>
      asList(asObject(tool.posted(TURN).at(-1))?.messages)?.map((one) => asObject(one)?.content),
  };
}

// The limits are exceeded by one character, 20,001 and 9,001, so that an error by one in the cut
// would show. The first reply holds both a tool call and an answer: the call wins, and the answer
// goes back as null.
test('the whole conversation goes with every turn, in the words and cuts of the service', async () => {
  const tool = await openAssistant();
  await tool.ask(' Why? ');
  await tool.turn({ reasoning: 'Hm', answer: 'early', ...calling('collect_telemetry') });
  await tool.say('hid', {
    type: 'telemetry_result',
    requestId: 'tele-1',
    telemetry: 't'.repeat(20_001),
  });
  await tool.turn(proposing('fix', ' Mend\n\tit '));
  await tool.approve();
  await tool.say('hid', {
    type: 'run_script_result',
    requestId: 'run-1',
    exit: 1.5,
    stderr: 'e'.repeat(9001),
  });
  await tool.turn({ answer: 'So.' });
  await tool.ask('And?');
  expect(tool.sent()).toEqual([
    'Why?',
    '{"reasoning":"Hm","action":{"tool":"collect_telemetry","args":{}},"answer":null}',
    `OBSERVATION (collect_telemetry) :\n${'t'.repeat(20_000)}${CUT}`,
    '{"action":{"tool":"run_script","args":{"script":"fix","why":" Mend\\n\\tit "}},"answer":null}',
    `OBSERVATION (run_script) :\nexit=1.5\nstdout:\n(vide)\nstderr:\n${'e'.repeat(9000)}${CUT}`,
    '{"action":null,"answer":"So."}',
    'And?',
  ]);
  // The assistant is told the exit code as it came, 1.5, while the audit gets -1 for a code that
  // is not whole. The line break and tab in the reason have become one space in the name.
  expect(tool.posted(AUDIT)).toEqual([
    {
      name: 'Copilote — Mend it',
      source: 'ai',
      shell: 'powershell',
      exit: -1,
      machineClientId: '444555666',
    },
  ]);
});

// Four looks, one proposal and seven more looks make twelve. The refusal does not start the count
// again, because the held proposal carries the steps used so far into the next run.
test('a question has twelve turns, counted across its proposals', async () => {
  const tool = await openAssistant();
  await tool.ask();
  for (let turn = 0; turn < 4; turn += 1) await tool.turn(calling('guess'));
  expect(tool.sent()?.at(-1)).toBe(
    'OBSERVATION (guess) :\nERREUR : Outil non pris en charge côté client : guess',
  );
  await tool.turn(proposing('fix'));
  await press('Reject');
  for (let turn = 0; turn < 7; turn += 1) await tool.turn(calling('guess'));
  expect(screen.getByText(/^J'ai atteint la limite/)).toBeOnTheScreen();
  // The rejected script neither reached the device nor left an audit entry.
  expect([tool.posted(TURN).length, tool.heard('hid'), tool.posted(AUDIT)]).toEqual([12, [], []]);
});

// One failure has two wordings: a short one on the card, in the language of the interface, and a
// precise one in French for the assistant, which can then try something else.
test.each([
  [
    'list_directory',
    { path: '\\\\shared\\drive' },
    'Not available on this device.',
    /Chemin réseau refusé/,
  ],
  ['guess', {}, 'Not available on this device.', /Outil non pris en charge/],
])('why %s saw nothing is said to the user in their language', async (name, args, shown, told) => {
  const tool = await openAssistant();
  await tool.ask();
  await tool.turn(calling(name, args));
  expect(screen.getByText(shown)).toBeOnTheScreen();
  expect(tool.sent()?.at(-1)).toMatch(told);
});

test('a look that is cut off says so in the user’s language, and the next one waits for the line', async () => {
  const tool = await openAssistant();
  await tool.ask();
  await tool.turn(calling('list_directory', { path: 'C:\\' }));
  await tool.drop();
  expect(screen.getByText('Connection error. Check your network.')).toBeOnTheScreen();
  expect(tool.sent()?.at(-1)).toMatch(/ERREUR : .*(interrompue|fermé)/);
  // The line is still down here. The tool's card is already shown, but the request is held back
  // until the channel opens again, and only then does the device hear it.
  await tool.turn(calling('collect_telemetry'));
  await wait(500);
  expect(screen.getByText('reading…')).toBeOnTheScreen();
  await tool.comeBack();
  expect(tool.heard('hid')).toEqual([{ type: 'collect_telemetry', requestId: 'tele-1' }]);
});

test('a reply without a message is a failure, after which one can ask again', async () => {
  const tool = await openAssistant();
  await tool.ask();
  await tool.turn(undefined);
  expect(screen.getByText('Échec du diagnostic. Réessayez.')).toBeOnTheScreen();
  await tool.ask('Again');
  // The failed question stays in the conversation, so the assistant sees it before the new one.
  expect(tool.sent()).toEqual(['Why?', 'Again']);
});

test('a question that is called off or fails stands in its field again', async () => {
  const tool = await openAssistant();
  const field = () => screen.getByLabelText('Describe the problem…').props.value;
  await tool.ask('Nothing prints');
  await tool.turn(calling('collect_telemetry'));
  // No script has run for this question, so calling it off removes the unfinished tool card and
  // puts the question back in the field.
  await press('Cancel');
  expect(screen.queryByText('reading…')).toBeNull();
  expect(field()).toBe('Nothing prints');

  // Nothing has been typed: the field shows the unanswered question, and that is what gets sent.
  await press('Diagnose');
  await tool.answer(`POST ${TURN}`, '<html><h1>504 Gateway Time-out</h1></html>', 504);
  expect(screen.getByText('Connection error. Check your network.')).toBeOnTheScreen();
  await press('Diagnose');
  await tool.turn({ answer: 'So.' });
  // The three equal messages are the question called off, the one that met the 504 and the one
  // answered. The telemetry call is not among them, since a run that was called off does not hand
  // over its conversation.
  expect([field(), tool.sent()]).toEqual(['', Array(3).fill('Nothing prints')]);
});

// A missing script, a list instead of a text and a blank text. None of them may become a card that
// could be approved; the assistant gets an error observation and another turn instead.
test.each([{ command: 'Restart-Service Spooler' }, { script: ['one', 'two'] }, { script: ' ' }])(
  'the proposal %j is no script: the assistant is told so, and nobody else',
  async (args) => {
    const tool = await openAssistant();
    await tool.ask();
    await tool.turn(calling('run_script', args));
    expect(buttons('Approve')).toEqual([]);
    expect(tool.sent()?.at(-1)).toMatch(/^OBSERVATION \(run_script\) :\nERREUR : Script manquant/);
  },
);

// The proposal is still held after the second question, as a new question does not withdraw it. It
// is the time since the card last moved that makes both taps void.
test('a tap that was meant for what stood there before approves nothing', async () => {
  const tool = await openAssistant();
  await tool.ask();
  await tool.turn(proposing('Remove-Item C:\\*'));
  await wait(250);
  await press('Approve');
  // It moves again when the next question is answered below it.
  await wait(1000);
  await tool.ask('And?');
  await tool.turn({ answer: 'So.' });
  await press('Approve');
  expect(tool.heard('hid')).toEqual([]);
});

// The outcome is unknown in these cases, so neither the thread nor the assistant may speak of a
// failure. The waits of 40 and 20 minutes add up to the hour of the third case.
test.each(['the host ends the session', 'the connection goes', 'the answer takes an hour'])(
  'a script may have run when %s: nobody is told that it failed',
  async (end) => {
    const tool = await openAssistant();
    await tool.ask();
    await tool.turn(proposing('sfc /scannow'));
    await tool.approve();
    await wait(40 * 60_000);
    expect(screen.getByText('Running on the remote device…')).toBeOnTheScreen();
    if (end === 'the connection goes') await act(() => tool.channel('hid').close());
    // Then there is no connection to wait for.
    if (end === 'the host ends the session') {
      await tool.say('hid', { type: 'session_ended_by_host' });
    } else await wait(20 * 60_000);
    expect(screen.getByText(/^No answer came\. This may have run/)).toBeOnTheScreen();
    expect(tool.sent()?.at(-1)).toMatch(
      /^OBSERVATION \(run_script\) :\nSANS RÉPONSE : .*pas échoué/,
    );
    // The report has no exit code: null would fail this comparison, whereas an absent or undefined
    // key passes.
    expect(tool.posted(AUDIT)).toEqual([
      {
        name: 'Copilote — script proposé',
        source: 'ai',
        shell: 'powershell',
        machineClientId: '444555666',
      },
    ]);
  },
);

test('nobody has to wait for a script that hangs, and what it answers later is still heard', async () => {
  const tool = await openAssistant();
  await tool.ask();
  await tool.turn(proposing('chkdsk C: /f'));
  await tool.approve();
  await wait(150_000);
  // While a script runs, Cancel ends only the wait for it. The assistant is told at once that no
  // answer came, and the audit stays empty until the outcome is known.
  await press('Cancel');
  expect(screen.getByText(/^No answer came\. This may have run/)).toBeOnTheScreen();
  expect(tool.sent()?.at(-1)).toMatch(/^OBSERVATION \(run_script\) :\nSANS RÉPONSE : /);
  expect(tool.posted(AUDIT)).toEqual([]);
  await tool.turn(proposing('chkdsk C: /f'));
  await wait(1000);

  // This answers the first script while the second proposal is pending. It updates the first card,
  // is reported to the audit and is kept for the assistant's next message.
  await tool.say('hid', { type: 'run_script_result', requestId: 'run-1', exit: 3 });
  expect(screen.getByText('Failure — Exit code : 3')).toBeOnTheScreen();
  // The answer has moved the next question.
  expect(buttons('Approve')[0]).toBeDisabled();
  await tool.approve();
  // One entry only, from the first script: the second has been approved but has not ended.
  expect(tool.posted(AUDIT)).toMatchObject([{ exit: 3 }]);
  await press('Cancel');
  // The second tap of a double tap, which leaves the assistant at work.
  await press('Cancel');
  expect(screen.getByText('The copilot is analyzing…')).toBeOnTheScreen();
  await wait(1000);
  await press('Cancel');
  // A script has run for this question, so it is not offered again, as asking it anew could repeat
  // the effect.
  expect(screen.getByLabelText('Describe the problem…').props.value).toBe('');
  await tool.ask('And?');
  // The late answer of the first script precedes the word that the second gave none, because
  // waiting answers are put before whatever is said next.
  expect(tool.sent()?.slice(-3)).toEqual([
    'OBSERVATION (run_script) :\nRéponse tardive de : chkdsk C: /f\nexit=3\nstdout:\n(vide)\nstderr:\n(vide)',
    expect.stringMatching(/SANS RÉPONSE/),
    'And?',
  ]);
});

// The reset has removed the card, so the late answer adds it again. The new conversation hears
// nothing of it: the answer goes into the list of the old one, which the reset has replaced.
test('what a script answers after a new diagnosis has begun is still shown', async () => {
  const tool = await openAssistant();
  await tool.ask();
  await tool.turn(proposing('chkdsk C: /f'));
  await tool.approve();
  await press('Cancel');
  await tool.turn({ answer: 'So.' });
  await press('New diagnosis');
  await tool.say('hid', { type: 'run_script_result', requestId: 'run-1', exit: 3 });
  expect(screen.getByText('Failure — Exit code : 3')).toBeOnTheScreen();
  await tool.ask('And?');
  expect(tool.sent()).toEqual(['And?']);
});

test('only the newest proposal can be answered, and only with a connection', async () => {
  const tool = await openAssistant();
  for (const script of ['first', 'second']) {
    await tool.ask();
    await tool.turn(proposing(script));
  }
  // Both cards keep Copy, but only the one that is held has Approve and Reject.
  expect(['Approve', 'Reject', 'Copy'].map((name) => buttons(name).length)).toEqual([1, 1, 2]);
  await tool.change({ isConnected: false });
  expect(buttons('Approve')[0]).toBeDisabled();
  await tool.change({ isConnected: true });
  await tool.approve();
  expect(tool.heard('hid')).toMatchObject([{ script: 'second' }]);
  await tool.say('hid', { type: 'run_script_result', requestId: 'run-1', error: 'Denied' });
  // The device itself answered with an error, so this counts as a failure and not as a script that
  // may have run.
  expect(tool.sent()?.at(-1)).toBe('OBSERVATION (run_script) :\nERREUR : Denied');
});

test('another organisation begins anew; a script that was running is reported all the same', async () => {
  const tool = await openAssistant();
  await tool.ask();
  await tool.turn(proposing('fix'));
  await tool.approve();
  // Changing the organisation resets the conversation. The running script keeps its card and
  // blocks new questions until it has ended, yet its result no longer starts a turn.
  await press('South');
  await tool.say('hid', { type: 'run_script_result', requestId: 'run-1', exit: 0 });
  expect(tool.posted(AUDIT)).toMatchObject([{ name: 'Copilote — script proposé', exit: 0 }]);

  await tool.ask('Late');
  await press('North');
  // This reply belongs to the run that the change to North has aborted, so its proposal must not
  // appear.
  await tool.turn(proposing('late'));
  expect(screen.queryByText(/fix|late/i)).toBeNull();
  await tool.ask('New');
  expect(tool.posted(TURN)).toMatchObject([
    { organizationId: 'North' },
    { organizationId: 'South', messages: [{ content: 'Late' }] },
    { organizationId: 'North', messages: [{ content: 'New' }] },
  ]);
});

test('organisations are asked for at each showing until they have come; a viewer cannot ask', async () => {
  const tool = await openAssistant(null);
  const showAgain = async () => {
    await tool.change({ visible: false });
    await tool.change({ visible: true });
  };
  await showAgain();
  await tool.answer('GET /organizations', 'Down', 503);
  expect(screen.getByText('Down')).toBeOnTheScreen();
  await showAgain();
  await tool.answer('GET /organizations', [member('North', 'viewer')]);
  await showAgain();
  await tool.ask();
  expect(screen.getByText(/Your role/)).toBeOnTheScreen();
  // Three requests: at the opening, at the next showing while the first is unanswered, and after
  // the 503. Once the list has come, showing again asks for nothing, and the viewer's question
  // sends no turn.
  expect(tool.service.calls).toEqual(Array(3).fill('GET /organizations'));
});
