export const SLICE_ORDER = ['money', 'tokens', 'perps', 'predict', 'defi'] as const;
export type SliceKey = (typeof SLICE_ORDER)[number];

/** One of the places where the user's money is. */
export type BalanceBreakdownSlice = {
  key: SliceKey;
  isVisible: boolean;
  /** In the user's currency; 0 unless it is ready. */
  valueFiat: number;
  /** ineligible: its feature is off for this user. */
  status: 'ineligible' | 'loading' | 'error' | 'ready';
  /** The last known value: the place has not told of a newer one for a while. */
  isOld?: boolean;
  /** What it has gained in a day, in the user's currency; absent when that is not known. */
  delta?: { amount: number };
};
