/** Under which day the trades right below the pinned chart stand; -1 above the first. */
export function findCurrentSection({
  scrollY,
  chartBlockHeight,
  listHeaderHeight,
  offsets,
}: {
  scrollY: number;
  chartBlockHeight: number;
  listHeaderHeight: number;
  offsets: readonly number[];
}): number {
  'worklet';
  if (listHeaderHeight <= 0 || chartBlockHeight <= 0) return -1;
  const probe = scrollY + chartBlockHeight - listHeaderHeight;
  if (probe < 0) return -1;
  let current = -1;
  for (let index = 0; index < offsets.length; index += 1) {
    if ((offsets[index] ?? 0) > probe) break;
    current = index;
  }
  return current;
}
