/** A clock that stands still until the test moves it, and no lines of the log between the results. */
export function holdClock(): void {
  beforeEach(() => {
    jest.useFakeTimers();
    for (const level of ['log', 'info', 'warn'] as const) {
      jest.spyOn(console, level).mockImplementation();
    }
  });
  afterEach(() => {
    jest.useRealTimers();
    jest.restoreAllMocks();
  });
}
