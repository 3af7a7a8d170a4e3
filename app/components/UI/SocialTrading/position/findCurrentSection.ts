/** The index of the day whose trades are just below the pinned chart; -1 above the first day. */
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
