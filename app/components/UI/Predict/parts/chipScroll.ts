export type ChipLayout = { x: number; width: number };
const PADDING = 16;

/** The scroll offset that shows a chip and its neighbours. Null until these and the row have been measured. */
export function calculateChipScrollX({
  selectedIndex,
  chipCount,
  chipLayouts,
  viewportWidth,
}: {
  selectedIndex: number;
  chipCount: number;
  chipLayouts: ReadonlyMap<number, ChipLayout>;
  viewportWidth: number;
}): number | null {
  const selected = chipLayouts.get(selectedIndex);
  const left = chipLayouts.get(Math.max(0, selectedIndex - 1));
  const right = chipLayouts.get(Math.min(chipCount - 1, selectedIndex + 1));
  if (!selected || !left || !right || viewportWidth === 0) return null;
  const start = left.x - PADDING;
  const width = right.x + right.width + PADDING - start;
  const wanted =
    width <= viewportWidth ? start - (viewportWidth - width) / 2 : selected.x + selected.width / 2 - viewportWidth / 2;
  return Math.max(0, wanted);
}
