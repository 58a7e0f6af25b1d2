/** What a check box needs so that the space bar ticks it, as in every page. */
export function spacePresses(press: () => void) {
  return {
    onKeyDown: (event: KeyboardEvent) => {
      if (event.key !== ' ') return;
      event.preventDefault();
      press();
    },
  };
}
