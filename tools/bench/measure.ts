/** One line of the bench: what the wallet needs, what the bare thing beside it needs, and how many times that may be. */
export type Measure = { name: string; unit: string; value: number; bare?: number; aim?: number };

export function median(values: number[]): number {
  return [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? 0;
}
