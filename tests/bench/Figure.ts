// One measured figure, beside a baseline of the same run.
export type Figure = {
  what: string;
  measured: number;
  unit: 'ms' | 'KiB' | 'frames/s' | '%' | 'MiB' | 'MiB/s' | 'calls';
  /** The same measure of the bare thing: an empty page, a plain channel. */
  bare?: number;
  /** What we aim for, in words. */
  aim?: string;
};

export function median(values: number[]): number {
  return values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;
}
