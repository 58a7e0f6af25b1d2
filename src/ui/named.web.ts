/** The name of a group in which it can be read too. */
export function named(name: string) {
  return { 'aria-label': name };
}
