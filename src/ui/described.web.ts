// Browsers have a value for sliders and the like only, and react-native-web drops the description that
// every other control may have.
export function described(...texts: readonly (string | undefined)[]) {
  const description = texts.filter(Boolean).join(', ');
  return {
    ref: (element: unknown) => {
      if (element instanceof Element) element.setAttribute('aria-description', description);
    },
  };
}
