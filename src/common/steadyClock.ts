/** Tells the time of day as it is now, and goes on from there also when somebody sets that back. The steady
 * clock alone stands still while the device sleeps. */
export function steadyClock(): () => number {
  const ahead = Date.now() - performance.now();
  return () => Math.max(Date.now(), ahead + performance.now());
}
