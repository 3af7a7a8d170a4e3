export type Hero24hDelta = {
  /** In the user's currency. */
  amount: number;
  /** Fraction of the value a day ago: 0.05 is 5 %. Undefined when that value was zero. */
  percent?: number;
};

export type Hero24hInputs = {
  tokensDelta?: { amount: number };
  includePerpsContribution: boolean;
  perpsFiatContribution: number;
  totalFiat: number;
};

export function computeAggregateHero24hDelta({
  tokensDelta,
  includePerpsContribution,
  perpsFiatContribution,
  totalFiat,
}: Hero24hInputs): Hero24hDelta | undefined {
  if (!tokensDelta && !includePerpsContribution) return undefined;
  const perps = includePerpsContribution && Number.isFinite(perpsFiatContribution) ? perpsFiatContribution : 0;
  const amount = (tokensDelta?.amount ?? 0) + perps;
  const previous = totalFiat - amount;
  return { amount, percent: previous > 1e-9 ? amount / previous : undefined };
}
