/** A page in the background runs on by itself, though slowly. */
export function registerBackgroundTask(_name: string, _task: () => Promise<void>): void {}
