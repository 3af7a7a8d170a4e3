export const SLICE_ORDER = ['money', 'tokens', 'perps', 'predict', 'defi'] as const;
export type SliceKey = (typeof SLICE_ORDER)[number];

/** One of the areas that hold the user's money. */
export type BalanceBreakdownSlice = {
  key: SliceKey;
  isVisible: boolean;
  /** In the user's currency; 0 unless the status is ready. */
  valueFiat: number;
  /** ineligible: the feature is off for this user. */
  status: 'ineligible' | 'loading' | 'error' | 'ready';
  /** The last known value, because the area has not reported a newer one for a while. */
  isOld?: boolean;
  /** Gain of the last day, in the user's currency. Undefined when unknown. */
  delta?: { amount: number };
};
