// One run of a task, shared by everyone who asks for it while it lasts.
type SingleFlight<Result> = (task: () => Promise<Result>) => Promise<Result>;

export function creerVolUnique<Result>(
  log: (text: string) => void = (text) => console.log(`[auth] ${text}`),
): SingleFlight<Result> {
  let inFlight: Promise<Result> | null = null;
  let joined = 0;

  return (task) => {
    if (inFlight) {
      joined += 1;
      return inFlight;
    }
    joined = 0;
    inFlight = (async () => task())().finally(() => {
      if (joined > 0)
        log(`refresh : ${joined + 1} demandes simultanées regroupées en un seul appel`);
      joined = 0;
      inFlight = null;
    });
    return inFlight;
  };
}
