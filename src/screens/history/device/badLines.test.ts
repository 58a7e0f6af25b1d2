// Service records that one or two people write while calls and answers get lost.
// Every day follows from its number: to look at one, put that number alone in SEEDS.
import { act, renderHook } from '@testing-library/react-native';
import { asObject, asText } from '#/common/json';
import { diceOf } from '../../../../tests/unit/diceOf';
import { FakeService, type HeldRequest, ok } from '../../../../tests/unit/FakeService';
import { holdClock } from '../../../../tests/unit/holdClock';
import { UnsentEdits } from '../../shared/UnsentEdits';
import { useRecords } from '../../shared/useRecords';
import { formOfIntervention, interventionsOn, NEW_INTERVENTION } from './interventionForm';

jest.mock('#/auth/AuthProvider', () => ({ useAuth: () => ({ logout: () => undefined }) }));

const SEEDS = Array.from({ length: 500 }, (_, index) => index + 1);
const DOINGS = {
  open: ['write', 'write', 'write', 'tick', 'save', 'save', 'save', 'close', 'cancel', 'leave'],
  closed: ['open', 'open', 'open', 'open', 'add', 'reload', 'leave'],
} as const;

type Dice = ReturnType<typeof diceOf>;
type Stored = { id: string; title: string; notes: string };

const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
const linesOf = (text = '') => (text === '' ? [] : text.split('\n'));

/** Keeps the records. On a bad line some calls are lost, and some answers. */
function playService(roll: Dice, isAlone: boolean) {
  const records: Stored[] = [{ id: 'old', title: 'old', notes: 'jam\ntoner' }];
  const line = { isBad: true };
  const carryOut = ({ call, body }: HeldRequest) => {
    if (call.startsWith('GET')) return JSON.stringify({ interventions: records });
    const { title, notes } = asObject(body) ?? {};
    const written = { title: asText(title) ?? '', notes: asText(notes) ?? '' };
    const known = records.find(({ id }) => call.endsWith(`/${id}`));
    if (known) Object.assign(known, written);
    else records.push({ id: `r${records.length}`, ...written });
    return '';
  };
  new FakeService().onHeld = (request) => {
    const fate = line.isBad ? roll(8) : 7;
    // Whoever has to save without a look at the list may write over a colleague.
    const isSilent = fate === 2 && (isAlone || !request.call.startsWith('GET'));
    setTimeout(() => {
      if (fate === 0) return request.answer('unreachable');
      const body = carryOut(request);
      if (isSilent) return;
      setTimeout(() => request.answer(fate === 1 ? 'unreachable' : ok(body)), roll(3) * roll(3000));
    }, 20);
  };
  return { records, line };
}

async function live(seed: number) {
  const roll = diceOf(seed);
  const isAlone = roll(3) === 0;
  const { records, line } = playService(roll, isAlone);
  const steps: string[] = [];
  const faults = new Set<string>();
  /** Whether a line has to be stored in the end. Null after "Cancel": a save may have brought it there. */
  const lines = new Map<string, boolean | null>();
  const titles = new Map<string, boolean>();

  const startAs = async (name: string) => {
    const unsent: ReturnType<typeof interventionsOn>['unsent'] = new UnsentEdits();
    const enter = () =>
      renderHook(() => useRecords('interventions', { ...interventionsOn('444555666'), unsent }));
    let screen = await enter();
    /** What the form must still show. */
    let typed: string | null = null;
    /** By the record's title: what has been neither saved nor cancelled. */
    const pending = new Map<string, string[]>();

    const form = () => screen.result.current.form;
    const fields = () => form().draft?.fields;
    const notes = () => linesOf(fields()?.notes);
    const title = () => fields()?.title ?? '';
    const write = async (change: (now: string[], news: string) => string[], was = '') => {
      const news = `${was} ${name}${lines.size}`.trim();
      lines.set(news, true);
      if (was) lines.set(was, false);
      pending.set(title(), [...(pending.get(title()) ?? []), news, was]);
      await act(async () => form().edit({ notes: change(notes(), news).join('\n') }));
      typed = fields()?.notes ?? null;
    };
    const missing = (stored: readonly string[], wanted: readonly string[]) =>
      wanted.some((one) => lines.get(one) && !stored.includes(one));

    const hands = {
      async open(wished = '') {
        const { items } = screen.result.current.list;
        const item = items.find(({ id }) => id === wished) ?? items[roll(items.length)];
        if (item?.kind !== 'intervention') return;
        await act(async () => screen.result.current.open(formOfIntervention(item.data)));
        typed = null;
        if (missing(notes(), pending.get(title()) ?? [])) faults.add('forgets what was typed');
      },
      async add() {
        if (screen.result.current.list.loadedAt === null) return;
        await act(async () => screen.result.current.open(NEW_INTERVENTION));
        typed = null;
        if (title()) return;
        const news = `${name} ${titles.size}`;
        titles.set(news, true);
        await act(async () => form().edit({ title: news }));
      },
      write: () => write((now, news) => now.toSpliced(roll(now.length + 1), 0, news)),
      async tick() {
        const at = roll(notes().length);
        const was = notes()[at];
        if (was) await write((now, news) => now.with(at, news), was);
      },
      async save() {
        const whose = title();
        await act(async () => form().save());
        // The keyboard may still hold a last letter.
        if (line.isBad && roll(4) === 0) await pass(roll(2) * roll(200));
        if (line.isBad && form().saving && roll(4) === 0)
          await write((now, news) => [...now, news]);
        const shown = notes();
        while (form().saving) await pass(500);
        typed = null;
        if (form().draft) return;
        pending.delete(whose);
        const stored = records.find((record) => record.title === whose);
        if (missing(linesOf(stored?.notes), shown))
          faults.add('says that it saved what it did not');
      },
      close: () => act(async () => form().close()),
      async cancel() {
        if (roll(3) > 0) return;
        for (const one of pending.get(title()) ?? []) lines.set(one, null);
        pending.delete(title());
        titles.set(title(), false);
        await act(async () => form().cancel());
      },
      reload: () => act(async () => void screen.result.current.list.load('quiet')),
      async leave() {
        await screen.unmount();
        screen = await enter();
        typed = null;
        await pass(roll(3000));
      },
    };
    return {
      async act() {
        const names = DOINGS[form().draft ? 'open' : 'closed'];
        const doing = names[roll(names.length)] ?? 'open';
        steps.push(`${name} ${doing}`);
        await hands[doing]();
      },
      look() {
        if (typed !== null && form().draft && fields()?.notes !== typed)
          faults.add('changes a text under the fingers');
      },
      async finish() {
        await hands.close();
        void screen.result.current.list.load('inPlace');
        await pass(10_000);
        for (const id of [...records.map((record) => record.id), null]) {
          await (id === null ? hands.add() : hands.open(id));
          for (let tries = 0; form().draft && tries < 5; tries += 1) await hands.save();
          if (form().draft) faults.add('never closes');
        }
      },
      leave: () => screen.unmount(),
    };
  };

  const people = [await startAs('a'), ...(isAlone ? [] : [await startAs('b')])];
  for (let left = 5 + roll(30); left > 0; left -= 1) {
    await pass(roll(2) * roll(8000));
    await people[roll(people.length)]?.act();
    for (const { look } of people) look();
  }
  line.isBad = false;
  await pass(25_000);
  for (const { finish } of [...people, ...people]) await finish();

  const stored = records.flatMap(({ notes }) => linesOf(notes));
  for (const [one, isWanted] of lines) {
    const times = stored.filter((other) => other === one).length;
    if (isWanted !== null && times !== Number(isWanted))
      faults.add(`"${one}" stands there ${times} times`);
  }
  for (const [title, isWanted] of titles) {
    const times = records.filter((record) => record.title === title).length;
    if (isWanted && times !== 1) faults.add(`${title} was made ${times} times`);
  }
  for (const { leave } of people) await leave();
  return { seed, steps, faults: [...faults], records };
}

holdClock();

test('whatever is typed is stored once, and no list changes it under the fingers', async () => {
  jest.spyOn(console, 'warn').mockReturnValue();
  for (const seed of SEEDS) {
    const day = await live(seed);
    expect(day).toEqual({ ...day, faults: [] });
  }
});
