/** How many hundredths of a whole a part is, to the nearest one. Less than the whole is never called 100. */
export function getPercentOf(part: bigint, whole: bigint): number {
  return part >= whole ? 100 : Math.min(99, Number((part * 200n + whole) / (whole * 2n)));
}
