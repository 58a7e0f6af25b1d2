// Which rows of a long list lie in sight, told from their heights alone.

/** Where each row begins, and at the end where the last one ends. */
export function rowTops(heights: readonly number[]): number[] {
  let top = 0;
  const tops = [top];
  for (const height of heights) {
    top += height;
    tops.push(top);
  }
  return tops;
}

/** The first row that ends below `y`. */
function rowAt(tops: readonly number[], y: number): number {
  let low = 0;
  let high = tops.length - 1;
  while (low < high) {
    const middle = (low + high) >> 1;
    if ((tops[middle + 1] ?? Number.POSITIVE_INFINITY) > y) high = middle;
    else low = middle + 1;
  }
  return low;
}

/** The rows between two heights: from `first` up to, but without, `end`. */
export function rowsInSight(
  tops: readonly number[],
  from: number,
  to: number,
): { first: number; end: number } {
  const count = tops.length - 1;
  const first = Math.min(rowAt(tops, from), count);
  return { first, end: to <= 0 ? first : Math.min(rowAt(tops, to) + 1, count) };
}
