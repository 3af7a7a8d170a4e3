/** One line of the bench: what the wallet needs, and what that is held against. */
export type Measure = {
  name: string;
  unit: string;
  value: number;
  /** What the bare thing beside it needs. */
  bare?: number;
  /** How many times `bare` it may be. */
  aim?: number;
  /** What the baseline app needs. */
  baseline?: number;
  /** How much it may be. */
  limit?: number;
};

export function median(values: number[]): number {
  return [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? 0;
}
