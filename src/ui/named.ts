/** The name of a group in which it can be read too. Android doesn't see the group, only one more thing to stop
 * at, so there its buttons say what they are about. */
export function named(_name: string) {
  return {};
}
