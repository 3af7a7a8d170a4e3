/** The percentage that a part is of a whole, rounded. A part smaller than the whole is at most 99. */
export function getPercentOf(part: bigint, whole: bigint): number {
  return part >= whole ? 100 : Math.min(99, Number((part * 200n + whole) / (whole * 2n)));
}
