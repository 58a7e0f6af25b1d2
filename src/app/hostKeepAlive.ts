// Keeps the app running while it hosts in the background.

/** The name under which Android's part of the app starts the task. */
export const HOST_KEEP_ALIVE_TASK = 'ZqrHostKeepAlive';

/** Android lets the app sleep once no task is left, so this one never ends. */
export function hostKeepAliveTask(): Promise<void> {
  return new Promise(() => undefined);
}
