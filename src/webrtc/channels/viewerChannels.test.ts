import { FakeChannel } from '../../../tests/unit/FakeChannel';
import { AnnotationChannel } from './AnnotationChannel';
import type { AnnotationMessage } from './annotations';
import { ProcMgrViewerChannel } from './ProcMgrViewerChannel';
import { senderOf, serveChannel } from './serveChannel';
import { TerminalViewerChannel } from './TerminalViewerChannel';

beforeEach(() => {
  jest.spyOn(console, 'log').mockImplementation();
  jest.spyOn(console, 'warn').mockImplementation();
});

afterEach(() => jest.restoreAllMocks());

function openTerminal() {
  const channel = new FakeChannel();
  const events = { onData: jest.fn(), onExit: jest.fn(), onError: jest.fn() };
  const terminal = serveChannel(channel, new TerminalViewerChannel(senderOf(channel), events));
  return { channel, terminal, ...events };
}

function openProcMgr() {
  const channel = new FakeChannel();
  const events = { onProcs: jest.fn(), onSvcs: jest.fn(), onOk: jest.fn(), onError: jest.fn() };
  const procMgr = serveChannel(channel, new ProcMgrViewerChannel(senderOf(channel), events));
  const arrive = (message: object) => channel.emit('message', JSON.stringify(message));
  return { channel, procMgr, arrive, ...events };
}

describe('a channel and its client', () => {
  test('an old channel that closes late ends only its own client', () => {
    const old = openTerminal();
    const current = openTerminal();
    old.channel.close();
    old.terminal.write('b2xk');
    current.terminal.write('bmV3');
    current.channel.emit('message', '{"t":"data","d":"aGk="}');
    expect(old.channel.sent).toEqual([]);
    expect(current.channel.sent).toEqual([{ t: 'in', d: 'bmV3' }]);
    expect(current.onData).toHaveBeenCalledWith('aGk=');
  });

  test('a send that fails is logged and stays inside', () => {
    const { channel, procMgr } = openProcMgr();
    channel.send = () => {
      throw new Error('too long');
    };
    expect(procMgr.svcStartup('spooler', 'manual')).toBe(false);
    expect(console.warn).toHaveBeenCalledTimes(1);
  });
});

describe('terminal', () => {
  test.each([
    [0, 24.9, 1, 24],
    [Number.NaN, Number.POSITIVE_INFINITY, 80, 80],
    [5000, -3, 1000, 1],
  ])('a size of %s by %s asks for %s by %s', (cols, rows, sentCols, sentRows) => {
    const { channel, terminal } = openTerminal();
    terminal.open(cols, rows);
    terminal.resize(cols, rows);
    expect(channel.sent).toEqual([
      { t: 'open', cols: sentCols, rows: sentRows },
      { t: 'rs', cols: sentCols, rows: sentRows },
    ]);
  });

  test('a long text that is pasted arrives whole, in messages that any computer takes', () => {
    const { channel, terminal } = openTerminal();
    const typed = 'abcdefgh'.repeat(10_000);
    terminal.write(Buffer.from(typed).toString('base64'));
    const pieces = channel.sent.map((message) => String(Reflect.get(Object(message), 'd')));
    expect(Math.max(...pieces.map(({ length }) => length))).toBeLessThan(65_000);
    expect(pieces.map((piece) => Buffer.from(piece, 'base64').toString()).join('')).toBe(typed);
  });

  test('exits and errors come with a default, anything else is ignored', () => {
    const { channel, ...on } = openTerminal();
    const texts = [
      '{"t":"exit","code":3}',
      '{"t":"exit","code":"3"}',
      '{"t":"error","msg":"no shell"}',
      '{"t":"error","msg":""}',
      '{"t":"data","d":5}',
      'noise',
    ];
    for (const text of texts) channel.emit('message', text);
    expect(on.onExit.mock.calls).toEqual([[3], [null]]);
    expect(on.onError.mock.calls).toEqual([['no shell'], ['Erreur du terminal.']]);
    expect(on.onData).not.toHaveBeenCalled();
  });

  test('disposing ends the shell once', () => {
    const { channel, terminal, onData } = openTerminal();
    terminal.dispose();
    terminal.dispose();
    terminal.write('aGk=');
    channel.emit('message', '{"t":"data","d":"aGk="}');
    expect(channel.sent).toEqual([{ t: 'close' }]);
    expect(onData).not.toHaveBeenCalled();
  });
});

describe('processes and services', () => {
  test('a startup change is true only when it left', () => {
    const { channel, procMgr } = openProcMgr();
    expect(procMgr.svcStartup('spooler', 'boot')).toBe(false);
    expect(procMgr.svcStartup('spooler', 'manual')).toBe(true);
    channel.readyState = 'closing';
    expect(procMgr.svcStartup('spooler', 'disabled')).toBe(false);
    channel.close();
    expect(procMgr.svcStartup('spooler', 'disabled')).toBe(false);
    expect(channel.sent).toEqual([{ t: 'svc_startup', name: 'spooler', startup: 'manual' }]);
  });

  const text = JSON.stringify({ t: 'svcs', list: [], caps: ['svc_startup'] });
  const piece = (seq: number, total = 3) => ({
    t: 'frag',
    seq,
    total,
    data: text.slice(seq * 10, seq === total - 1 ? undefined : (seq + 1) * 10),
  });

  test.each<[what: string, pieces: object[], messages: number]>([
    ['in order', [piece(0), piece(1), piece(2)], 1],
    ['with a gap', [piece(0), piece(2)], 0],
    ['begun anew', [piece(0), piece(1), piece(0), piece(1), piece(2)], 1],
    ['with another total in between', [piece(0), piece(1, 4), piece(1), piece(2)], 0],
    ['of no pieces', [{ ...piece(0), total: 0 }], 0],
    ['of too many pieces', [piece(0, 4097), piece(1, 4097)], 0],
    ['of a single piece', [{ t: 'frag', seq: 0, total: 1, data: text }], 1],
  ])('a long reply %s', (_what, pieces, messages) => {
    const { arrive, onSvcs } = openProcMgr();
    for (const each of pieces) arrive(each);
    expect(onSvcs.mock.calls).toEqual(Array(messages).fill([[], { startupEditable: true }]));
  });

  test('lists keep their readable entries', () => {
    const { arrive, onProcs, onSvcs } = openProcMgr();
    const process = { pid: 4, name: 'System', cpu: 0.5, mem: 1000 };
    const service = {
      name: 'spooler',
      displayName: 'Print',
      status: 'Running',
      startType: 'Manual',
    };
    arrive({ t: 'procs', list: [process, { pid: '5' }, null] });
    arrive({ t: 'svcs', list: [{ ...service, stopLocked: true }, 1] });
    arrive({ t: 'procs', list: 'none' });
    expect(onProcs.mock.calls).toEqual([[[process]]]);
    expect(onSvcs.mock.calls).toEqual([
      [[expect.objectContaining({ ...service, stopLocked: true })], { startupEditable: false }],
    ]);
  });

  test('confirmations and errors name their request', () => {
    const { arrive, onOk, onError } = openProcMgr();
    arrive({ t: 'ok', for: 'kill', target: 4 });
    arrive({ t: 'ok', for: 'svc_startup', target: 'a', startup: 'manual', previous: 'boot' });
    arrive({ t: 'ok', for: 'svc_startup', target: 'a', startup: 'boot', previous: 'manual' });
    arrive({ t: 'error', for: 'svc', msg: 'refused' });
    arrive({ t: 'error' });
    expect(onOk.mock.calls).toEqual([
      ['kill', '4'],
      ['svc_startup', 'a', { startup: 'manual', previous: null }],
      ['svc_startup', 'a'],
    ]);
    expect(onError.mock.calls).toEqual([
      ['svc', 'refused'],
      ['', 'Erreur inconnue.'],
    ]);
  });
});

describe('annotations on a slow link', () => {
  const stroke = (id: string, ts: number): AnnotationMessage => ({
    type: 'annotation',
    kind: 'freehand',
    id,
    points: Array(512).fill({ x: 0.123456789, y: 0.123456789 }),
    color: '#ffffff',
    viewerId: 'ana',
    ts,
  });

  test('only the newest state of a growing stroke waits', () => {
    const channel = new FakeChannel();
    const annotations = serveChannel(channel, new AnnotationChannel(channel, jest.fn()));
    channel.stalled = true;
    for (let ts = 1; ts <= 100; ts += 1) annotations.send(stroke('a', ts));
    const beforeDrain = channel.sent.length;
    annotations.send(stroke('b', 101));
    channel.drain();
    expect(beforeDrain).toBeLessThan(10);
    expect(channel.sent.slice(beforeDrain)).toEqual([stroke('a', 100), stroke('b', 101)]);
  });
});
