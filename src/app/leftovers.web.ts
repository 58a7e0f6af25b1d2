// A page leaves no keyboard switched and no screen dimmed, and its disk begins with an empty cache.
export function clearLeftovers(): void {}
