/** One result of the bench: what the wallet needs, and what it is compared with. */
export type Measure = {
  name: string;
  unit: string;
  value: number;
  /** What the bare app, or the bare operation, needs. */
  bare?: number;
  /** How many times `bare` the value should be at most. */
  aim?: number;
  /** What the baseline app needs. */
  baseline?: number;
  /** The highest allowed value. */
  limit?: number;
};

export function median(values: number[]): number {
  return [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? 0;
}
