// Calls into a native module that may be missing, may lack the method, or may fail at once or later.

/** The call's answer, or nothing when it failed. */
export async function attempt<Answer>(call: () => Answer): Promise<Awaited<Answer> | undefined> {
  try {
    return await call();
  } catch {
    return undefined;
  }
}

/** True only for a plain yes. */
export async function agrees(call: () => unknown): Promise<boolean> {
  return (await attempt(call)) === true;
}
