/*
 * Drives the scripts panel and its snippet file against a simulated phone disk, clock, host and
 * service. The file tests call the load and save functions directly, while the panel tests start
 * with `openLibrary`, which puts the file in place before the sheet opens. Results are read from
 * the screen, the disk, the messages the host heard, the posted records and the calls of
 * `onExecuted`. The disk is shared by the tests and therefore reset before each one. Running a
 * script takes two presses of Run: one in the list, one on the card.
 */
import { fireEvent, screen } from '@testing-library/react-native';
import { noteTap } from '#/ui/SecondTapShield';
import { holdClock } from '../../../tests/unit/holdClock';
import { buttons, openTool, press, wait } from '../../../tests/unit/openTool';
import { DOCUMENTS, phoneDisk } from '../../../tests/unit/phoneDisk';
import { stopsIn } from '../../../tests/unit/talkBack';
import { ScriptsPanel } from './ScriptsPanel';
import { loadSnippets, saveSnippets } from './snippetFile';
import type { ScriptExecution } from './useScriptRun';

holdClock();
beforeEach(() => phoneDisk.reset());

const FILE = `${DOCUMENTS}.zqr_script_snippets.json`;
const snippet = (name: string) => ({ id: name, name, description: '', script: 'ls', createdAt: 1 });
const adding = (name: string) => saveSnippets((stored) => [...stored, snippet(name)]);
const stored = () => JSON.parse(phoneDisk.text(FILE) ?? '');

async function openLibrary(snippets: object[] = []) {
  phoneDisk.put(FILE, JSON.stringify(snippets));
  const onExecuted = jest.fn();
  const tool = await openTool((given) => <ScriptsPanel {...given} onExecuted={onExecuted} />);
  return { ...tool, onExecuted };
}

// Both changes start before either has finished. The second must be applied to the list that
// already holds "b", or one of them would be overwritten. A single file at the end shows that the
// `.new` file was moved and not left behind.
test('saves that come at once, and before any read, lose nothing', async () => {
  phoneDisk.put(FILE, JSON.stringify([snippet('a')]));
  await Promise.all([adding('b'), adding('c')]);
  expect(stored()).toEqual(['a', 'b', 'c'].map(snippet));
  expect(phoneDisk.filesIn(DOCUMENTS)).toHaveLength(1);
});

// The cases are text that breaks off, JSON that is no list, and a list whose entry lacks fields.
test.each(['[{"id":', '{}', '[{"id":"half"}]'])(
  'a copy is kept of the damaged file %s',
  async (text) => {
    phoneDisk.put(FILE, text);
    expect(await loadSnippets()).toEqual([]);
    await adding('a');
    const texts = phoneDisk.filesIn(DOCUMENTS).map((name) => phoneDisk.text(DOCUMENTS + name));
    // Exactly two files: loading made no copy of its own, and the save kept the damaged text
    // unchanged beside the new list.
    expect(texts).toEqual([text, JSON.stringify([snippet('a')])]);
  },
);

test('a save that was cut off before its last step is found', async () => {
  // This is the state between deleting the old file and moving the new one: only `.new` exists,
  // and the next read has to adopt it.
  phoneDisk.put(`${DOCUMENTS}.zqr_script_snippets.new`, JSON.stringify([snippet('a')]));
  expect(await adding('b')).toEqual(['a', 'b'].map(snippet));
});

test('a save that fails says so and keeps both the file and what was typed', async () => {
  // The unknown field `colour` has to survive both the edit and the save.
  const before = [{ ...snippet('a'), colour: 'red' }, snippet('b')];
  await openLibrary(before);
  await press('My Scripts');
  await press('Edit', 0);
  await fireEvent.changeText(screen.getByLabelText('PowerShell Script'), ' \n');
  expect(buttons('Save')[0]).toBeDisabled();
  await fireEvent.changeText(screen.getByLabelText('PowerShell Script'), ' dir\n');
  await fireEvent.changeText(screen.getByLabelText('Name'), ' z ');
  // Makes the write of the `.new` file fail. The old file is deleted only after that write, so it
  // must still be whole.
  phoneDisk.fullAt = /snippets/;
  await press('Save');
  expect(screen.getByText(/^Change not saved: /)).toBeOnTheScreen();
  expect(stored()).toEqual(before);

  phoneDisk.fullAt = null;
  await press('Save');
  // Without an index the last match is pressed, so this removes "b" and leaves the edited snippet.
  await press('Remove');
  // The name was typed as " z " and is stored trimmed, while the script keeps its blanks and its
  // line break.
  expect(stored()).toEqual([{ ...before[0], name: 'z', script: ' dir\n' }]);
  expect(screen.queryByText(/not saved/)).toBeNull();
});

test('a script that is being written is still there after a look at the repairs', async () => {
  await openLibrary();
  await press('My Scripts');
  await press('New Script');
  await fireEvent.changeText(screen.getByLabelText('Name'), 'Half');
  await press('Repairs');
  await press('My Scripts');
  expect(screen.getByLabelText('Name')).toHaveDisplayValue('Half');
});

test.each(['Save', 'Remove'])('a second tap on %s removes no snippet', async (button) => {
  await openLibrary([snippet('a'), snippet('b')]);
  await press('My Scripts');
  // Save exists only in the editor, so one has to be open first; Remove is already there in the
  // list.
  if (button === 'Save') await press('Edit');
  noteTap(300, 200);
  await press(button, 0);
  expect(screen.queryAllByTestId('second tap')).not.toEqual([]);
  await wait(1000);
});

test('a run that gets no answer has not failed, on screen or on record, also while the sheet is closed', async () => {
  // The name holds a tab, a line break and 200 times "c", to show what is made of it for the
  // record.
  const tool = await openLibrary([snippet(`\ta\nb${'c'.repeat(200)}`)]);
  await press('My Scripts');
  await press('Run');
  // The first press has only opened the card, so the host has heard nothing yet.
  expect(tool.heard('hid')).toEqual([]);
  const refused = { status: 400, body: { message: 'exit must be a number' } };
  tool.service.on('POST /audit-logs/script-executed', refused);
  await press('Run');
  expect(buttons('Run')[0]).toBeDisabled();
  await tool.change({ visible: false });
  // Whitespace becomes single blanks, the ends are trimmed and the rest is cut: "a b" and 117
  // times "c" make 120 characters.
  const begun = { name: `a b${'c'.repeat(117)}`, ts: Date.now() };
  await wait(45 * 60_000);
  const { name } = begun;
  // Built after the wait, so its time is that of the end. `success` is null, not false, because
  // nobody knows how the script ended.
  const ended = { name, ts: Date.now(), success: null };
  expect(tool.onExecuted.mock.calls).toEqual([[begun], [ended, begun]]);
  const source = { source: 'personal', risk: 'warn', machineClientId: '444555666' };
  const record = { name, shell: 'powershell', ...source };
  // A service that takes no record without a code gets one, so that the run is on record at all.
  expect(tool.posted('/audit-logs/script-executed')).toEqual([record, { ...record, exit: -1 }]);
  await tool.change({ visible: true });
  expect(screen.getByText(/^No answer came\. This may have run/)).toBeOnTheScreen();
});

test('nobody has to wait for a script of their own, and what it answers later is still shown', async () => {
  const tool = await openLibrary([snippet('Update all')]);
  // Replays the calls of `onExecuted` as a keeper of the history would: each new entry takes the
  // place of the one passed with it, found by identity and not by name.
  const ends = () => {
    let kept: ScriptExecution[] = [];
    for (const [run, before] of tool.onExecuted.mock.calls) {
      kept = [...kept.filter((one) => one !== before), run];
    }
    return kept.map(({ success }) => success);
  };
  // Request ids count the runs in the order they were sent, so a test can answer an older run
  // after a newer one.
  const answer = (requestId: string, stdout: string) =>
    tool.say('hid', { type: 'run_script_result', requestId, exit: 0, stdout });
  const run = async () => {
    await press('Run');
    await press('Run');
  };
  await press('My Scripts');
  await run();
  await wait(150_000);
  // Cancel ends the waiting, not the script on the host, hence the text that it may have run.
  await press('Cancel');
  expect(screen.getByText(/^No answer came\. This may have run/)).toBeOnTheScreen();
  await run();
  // Null is the run that was called off with its outcome unknown; undefined is the one still under
  // way.
  expect(ends()).toEqual([null, undefined]);
  await answer('run-1', '14 programs were updated');
  expect(screen.getByText('14 programs were updated')).toBeOnTheScreen();
  // The late answer belongs to the first run and must not end the second, which still blocks Run.
  expect(buttons('Run')[0]).toBeDisabled();
  await answer('run-2', 'Nothing to do');
  for (const text of ['Nothing to do', '14 programs were updated']) {
    expect(screen.getByText(text)).toBeOnTheScreen();
  }
  // The late answer has turned the first entry from null into true.
  expect(ends()).toEqual([true, true]);
  // One record for each run: calling off the first posted none of its own.
  expect(tool.posted('/audit-logs/script-executed')).toMatchObject([{ exit: 0 }, { exit: 0 }]);
});

test('the check of the system files may take half an hour', async () => {
  const tool = await openLibrary();
  // Takes the last repair in the list, the check of the system files; the next press confirms it
  // on the card.
  await press('Run');
  await press('Run');
  expect(tool.heard('hid')).toMatchObject([{ shell: 'powershell', script: 'sfc /scannow' }]);
  await wait(30 * 60_000);
  await tool.say('hid', { type: 'run_script_result', requestId: 'run-1', exit: 0 });
  expect(screen.getByText('Success — Exit code: 0')).toBeOnTheScreen();
});

test('a screen reader hears each script once, and whose each button is', async () => {
  await openLibrary([snippet('a'), snippet('b')]);
  // Keeps only the stops of one row: the name and its button, with nothing read twice.
  const flush = stopsIn(screen.container).filter((stop) => stop.includes('Flush the DNS cache'));
  expect(flush).toEqual(['Flush the DNS cache', 'Run, Flush the DNS cache']);
  await press('My Scripts');
  const snippets = stopsIn(screen.container);
  // Cuts off the title and the tabs, which come before the first row.
  expect(snippets.slice(snippets.indexOf('a'))).toEqual([
    ...['a', 'Run, a', 'Edit, a', 'Remove, a'],
    ...['b', 'Run, b', 'Edit, b', 'Remove, b'],
    'New Script',
  ]);
});
