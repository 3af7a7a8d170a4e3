import { type BalanceBreakdownSlice, SLICE_ORDER } from './slices';

export type SliceShare = BalanceBreakdownSlice & {
  /** Whole percent; the slices add up to 100. Undefined while the total is partial or zero. */
  percent?: number;
};

export type BalanceSummary = {
  /** The visible slices, in order. */
  shares: SliceShare[];
  totalFiat: number;
  /** partial: the value of a slice is missing, so the total is too low. */
  status: 'loading' | 'error' | 'partial' | 'ready';
};

export function summarizeSlices(slices: readonly BalanceBreakdownSlice[]): BalanceSummary {
  const shown = SLICE_ORDER.flatMap((key) =>
    slices.filter((slice) => slice.key === key && slice.isVisible && slice.status !== 'ineligible'),
  );
  const ready = shown.filter(({ status }) => status === 'ready');
  const totalFiat = ready.reduce((sum, { valueFiat }) => sum + valueFiat, 0);
  const isLoading = ({ key, status }: BalanceBreakdownSlice) =>
    // Without the tokens, the other slices would look like the whole balance.
    status === 'loading' && (ready.length === 0 || key === 'tokens');
  if (shown.some(isLoading)) return { shares: shown, totalFiat, status: 'loading' };
  if (ready.length === 0) return { shares: shown, totalFiat, status: 'error' };
  if (ready.length < shown.length) return { shares: shown, totalFiat, status: 'partial' };
  return { shares: totalFiat > 0 ? withPercents(shown, totalFiat) : shown, totalFiat, status: 'ready' };
}

/** More do not fit in one line of a phone. */
const MOST_IN_LEGEND = 3;

/** The largest shares by name, and the sum of the rest, which takes the key of its largest slice. */
export function joinSmallest(shares: readonly SliceShare[]): { own: SliceShare[]; others?: SliceShare } {
  const held = shares.filter(({ valueFiat }) => valueFiat > 0);
  if (held.length <= MOST_IN_LEGEND) return { own: held };
  const bySize = [...held].sort((one, other) => other.valueFiat - one.valueFiat);
  const joined = bySize.slice(MOST_IN_LEGEND - 1);
  const others = {
    ...(joined[0] as SliceShare),
    valueFiat: joined.reduce((sum, { valueFiat }) => sum + valueFiat, 0),
    percent: joined.reduce((sum, { percent = 0 }) => sum + percent, 0),
  };
  return { own: held.filter((slice) => !joined.includes(slice)), others };
}

// Rounding each share separately, three thirds would add up to 99. The largest remainders are rounded up instead.
function withPercents(slices: BalanceBreakdownSlice[], totalFiat: number): SliceShare[] {
  const parts = slices.map((slice) => {
    const exact = (slice.valueFiat / totalFiat) * 100;
    return { slice, floor: Math.floor(exact), remainder: exact % 1 };
  });
  const left = 100 - parts.reduce((sum, { floor }) => sum + floor, 0);
  const raised = [...parts].sort((one, other) => other.remainder - one.remainder).slice(0, left);
  return parts.map((part) => ({ ...part.slice, percent: part.floor + Number(raised.includes(part)) }));
}
