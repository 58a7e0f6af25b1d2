// In a browser the direction is an attribute, and no matter of style.
export const LEFT_TO_RIGHT = { dir: 'ltr', style: {} } as const;
