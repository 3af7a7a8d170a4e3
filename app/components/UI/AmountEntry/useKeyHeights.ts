import { useIsWindowShort } from '@nembra/design-system';

export function useKeyHeights(): { isShort: boolean; key: number; quickAmount: number } {
  const isShort = useIsWindowShort();
  return { isShort, ...(isShort ? { key: 44, quickAmount: 36 } : { key: 56, quickAmount: 48 }) };
}
