// What holds for every unit test. The app's log shows only under a test that failed. A warning or an
// error from a library fails the test, for on a phone it would be a fault. And a test file leaves no
// timer of the app running.
const { format } = require('node:util');
const NativeEnvironment = require('jest-expo/src/preset/nativeEnvironment');

/** Shorter timers run out before Jest stops waiting for its worker. */
const LASTING_MS = 400;

/** The lines of the stack above this file, without Jest's spies and the engine's own. */
function callers() {
  const { stackTraceLimit } = Error;
  Error.stackTraceLimit = 16;
  const frames = new Error().stack.split('\n').slice(1);
  Error.stackTraceLimit = stackTraceLimit;
  return frames.filter(
    (frame) => /:\d+:\d+/.test(frame) && !/StrictEnvironment|jest-mock|node:/.test(frame),
  );
}

const isOurs = (frame = '') => !frame.includes('node_modules');

function fault(message, frames) {
  const error = new Error(message);
  error.stack = [`Error: ${message}`, ...frames].join('\n');
  return error;
}

module.exports = class StrictEnvironment extends NativeEnvironment {
  #log = [];
  #complaints = [];
  #timers = new Map();
  #print;

  async setup() {
    await super.setup();
    this.#holdLog();
    this.#watchTimers('setTimeout');
    this.#watchTimers('setInterval');
  }

  #holdLog() {
    const { console } = this.global;
    this.#print = console.log.bind(console);
    for (const level of ['debug', 'log', 'info', 'warn', 'error']) {
      console[level] = (...values) => {
        const line = format(...values);
        this.#log.push(line);
        if (level !== 'warn' && level !== 'error') return;
        const frames = callers();
        if (isOurs(frames[0])) return;
        this.#complaints.push(fault(`A library called console.${level}: ${line}`, frames));
      };
    }
  }

  #watchTimers(name) {
    const start = this.global[name];
    this.global[name] = Object.assign((work, delay, ...values) => {
      const timer = start(work, delay, ...values);
      if (delay >= LASTING_MS || name === 'setInterval') this.#timers.set(timer, callers());
      return timer;
    }, start);
  }

  /** Stops the timers that still run, and gives a fault for each that the app or a test started. */
  #stopTimers() {
    const running = [...this.#timers].filter(([timer]) => !timer._destroyed);
    for (const [timer] of running) clearTimeout(timer);
    return running
      .filter(([, frames]) => isOurs(frames[0]))
      .map(([, frames]) => fault('This timer still runs after the last test', frames));
  }

  handleTestEvent(event, state) {
    if (event.name === 'test_done') {
      event.test.errors.push(...this.#complaints.splice(0));
      const log = this.#log.splice(0);
      if (event.test.errors.length > 0 && log.length > 0) {
        this.#print(`The log of "${event.test.name}":\n${log.join('\n')}`);
      }
    } else if (event.name === 'run_finish') {
      state.unhandledErrors.push(...this.#complaints.splice(0), ...this.#stopTimers());
    }
  }
};
