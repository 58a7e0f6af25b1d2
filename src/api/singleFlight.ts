// One run of a task, shared by everyone who asks for it while it lasts.
export type SingleFlight = <Result>(task: () => Promise<Result>) => Promise<Result>;

export function creerVolUnique(
  log: (text: string) => void = (text) => console.log(`[auth] ${text}`),
): SingleFlight {
  let inFlight: Promise<unknown> | null = null;
  let joined = 0;

  return <Result>(task: () => Promise<Result>): Promise<Result> => {
    if (inFlight) {
      joined += 1;
      return inFlight as Promise<Result>;
    }
    joined = 0;
    const run = (async () => task())().finally(() => {
      if (joined > 0)
        log(`refresh : ${joined + 1} demandes simultanées regroupées en un seul appel`);
      joined = 0;
      inFlight = null;
    });
    inFlight = run;
    return run;
  };
}
