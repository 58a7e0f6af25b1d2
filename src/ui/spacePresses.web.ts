type KeyDown = { nativeEvent: { key: string }; preventDefault(): void };

/** What a check box needs so that the space bar ticks it, as in every page. */
export function spacePresses(press: () => void) {
  return {
    onKeyDown: (event: KeyDown) => {
      if (event.nativeEvent.key !== ' ') return;
      event.preventDefault();
      press();
    },
  };
}
