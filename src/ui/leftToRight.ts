// The properties of a view whose content runs from left to right in every language: code, paths.
export const LEFT_TO_RIGHT = { style: { direction: 'ltr' } } as const;
