import { type RefObject, useLayoutEffect, useRef, useState } from 'react';
import { type LayoutChangeEvent, View, type ViewProps } from 'react-native';

const indexOfCell = new WeakMap<Element, number>();
const unsortedLists = new Set<Element>();

/**
 * Moves a reused row to its position in the browser's document, because screen readers and the Tab key follow the
 * document's order.
 */
export function OrderedCell({
  index,
  ref,
  onLayout,
  ...props
}: ViewProps & { index: number; ref: RefObject<View | null> }) {
  // Always call the latest handler. The browser reports a layout with a delay; by then the row may have another index,
  // and the list throws for an old index that no longer exists.
  const latest = useRef(onLayout);
  const [tellLatest] = useState(() => (event: LayoutChangeEvent) => latest.current?.(event));
  useLayoutEffect(() => {
    latest.current = onLayout;
  }, [onLayout]);
  useLayoutEffect(() => {
    const cell = ref.current as unknown as Element | null;
    const list = cell?.parentElement;
    if (!cell || !list) return;
    indexOfCell.set(cell, index);
    if (unsortedLists.has(list)) return;
    unsortedLists.add(list);
    queueMicrotask(() => sortCells(list));
  }, [index, ref]);
  return <View ref={ref} onLayout={tellLatest} {...props} />;
}

function sortCells(list: Element): void {
  unsortedLists.delete(list);
  const cells = [...list.children].sort((one, other) => (indexOfCell.get(one) ?? 0) - (indexOfCell.get(other) ?? 0));
  // A moved element loses the focus, so move the other rows around the focused one.
  const focused = cells.findIndex((cell) => cell.contains(document.activeElement));
  const still = focused >= 0 ? focused : cells.length >> 1;
  for (let at = still - 1; at >= 0; at--) {
    if (cells[at]?.nextElementSibling !== cells[at + 1]) cells[at + 1]?.before(cells[at] as Element);
  }
  for (let at = still + 1; at < cells.length; at++) {
    if (cells[at]?.previousElementSibling !== cells[at - 1]) cells[at - 1]?.after(cells[at] as Element);
  }
}
