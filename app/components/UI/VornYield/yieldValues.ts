/*
 * Turns earnings summaries, balances and ledger entries into the text shown to the user. Raw
 * amounts are integer strings that mean nothing without their number of decimals, so the two
 * travel together until they are formatted. A value that can't be determined becomes
 * UNKNOWN_AMOUNT or undefined, never zero. For a ledger entry, formatLedgerEarning tries a dollar
 * value first and falls back to formatLedgerAmount; both run inside orElse, so malformed data
 * gives a fallback instead of an exception.
 */
import { formatPercent } from '@nembra/primitives';
import type {
  VornBalancesAnswer,
  VornEarningsLedgerItem,
  VornEarningsSummary,
  VornPrivatePointsCategory,
  VornPrivatePointsEntry,
} from '@nembra/vorn-protocol';
import { BigNumber } from 'bignumber.js';
import { strings, type TextKey } from '~/locales/i18n';
import { formatVornInputAmount, formatVornRawAmount } from '~/util/vorn/format-amounts';
import { UNKNOWN_AMOUNT, writeAmount } from '~/util/vorn/write-amounts';

/** Symbols of the balances on the yield screen. */
export const YIELD_SYMBOLS = ['VORN', 'USDT', 'WLD', 'ZELK'] as const;
type Balances = Record<string, string | undefined>;

export type EarningsKey = 'compound_pool' | 'onchain_contribution' | 'referral' | 'community';

/** Each kind of earnings with its name in the summary, and in the ledger of private points. */
export const EARNINGS_CATEGORIES: Record<EarningsKey, { category: string; entryType: string }> = {
  compound_pool: { category: 'STAKING_REWARD', entryType: 'COMPOUND_REWARD' },
  onchain_contribution: { category: 'CHAIN_CONTRIBUTION', entryType: 'BASE_REWARD' },
  referral: { category: 'SHARING', entryType: 'REFERRAL_REWARD' },
  community: { category: 'COMMUNITY', entryType: 'TEAM_REWARD' },
};
/**
 * Follows the order in which the categories are written above, so moving an entry there also moves
 * it here.
 */
export const EARNINGS_KEYS = Object.keys(EARNINGS_CATEGORIES) as EarningsKey[];

/**
 * Looks at own properties only; the `in` operator would also accept inherited names such as
 * 'toString'.
 */
export const isEarningsKey = (key: string): key is EarningsKey => Object.hasOwn(EARNINGS_CATEGORIES, key);

/**
 * Needed for poolAssetsVornRaw, which comes without its own number of decimals.
 */
const VORN_DECIMALS = 18;
const isVorn = (text: string | undefined) => text?.toUpperCase() === 'VORN';
const formatEarningsAmount = (raw: string, decimals: number, symbol: string) =>
  `${writeAmount(raw, decimals)} ${symbol}`;

export function getEarningCategoryValue(summary: VornEarningsSummary | undefined, name: string): string {
  const found = summary?.categories.find(({ category }) => category === name);
  if (!summary || !found) return UNKNOWN_AMOUNT;
  const { status, ledgerStatus, amountRaw, decimals, assetId } = found;
  // Tested before the amount, so a category that isn't implemented says so even when its other
  // fields are empty.
  if (status === 'NOT_IMPLEMENTED') return strings('yield.not_available_yet');
  // The ledger status counts only in a summary with pool assets. A missing status doesn't hide the
  // amount, but one other than CONFIRMED does.
  if (summary.poolAssetsVornRaw !== undefined && ledgerStatus !== undefined && ledgerStatus !== 'CONFIRMED') {
    return UNKNOWN_AMOUNT;
  }
  const isKnown = (status === 'AVAILABLE' || status === 'ACCRUING') && isVorn(assetId);
  if (!isKnown || amountRaw === null || decimals === null) return UNKNOWN_AMOUNT;
  return formatEarningsAmount(amountRaw, decimals, 'VORN');
}

export function getTotalEarningsValue(summary: VornEarningsSummary | undefined): string {
  const total = getTotalEarnings(summary);
  return total ? formatEarningsAmount(total.amountRaw, total.decimals, 'VORN') : UNKNOWN_AMOUNT;
}

/** Undefined when the answer contains no single total. */
export function getTotalEarnings(summary: VornEarningsSummary | undefined) {
  if (!summary) return undefined;
  const { poolAssetsVornRaw, valuation, totalsByAsset } = summary;
  // The sources are tried in a fixed order: pool assets, then a valuation in VORN, then the totals
  // by asset. They are alternatives and must not be added together.
  if (poolAssetsVornRaw !== undefined) return { amountRaw: poolAssetsVornRaw, decimals: VORN_DECIMALS };
  if (valuation && isVorn(valuation.assetId)) return valuation;
  const [total, ...others] = totalsByAsset.filter(({ assetId, symbol }) => isVorn(assetId) && isVorn(symbol));
  // Two matching totals give undefined, because neither is known to be the whole. With no match,
  // `total` is already undefined.
  return others.length === 0 ? total : undefined;
}

/** Sums the balances by symbol. Pass only the programme's own tokens: anyone can name a token VORN. */
export function getBalancesBySymbol(tokens: readonly { symbol: string; balance?: string }[]): Balances {
  const sumOf = (symbol: string) => {
    // A missing balance becomes NaN and is filtered out with infinite and negative ones. The known
    // balances of the same symbol are still summed.
    const balances = tokens
      .filter((token) => token.symbol.toUpperCase() === symbol)
      .map(({ balance }) => new BigNumber(balance ?? Number.NaN))
      .filter((balance) => balance.isFinite() && !balance.isNegative());
    // Keeps "nothing known" apart from a real zero: a balance of '0' passes the filter and is
    // shown as 0.
    if (balances.length === 0) return undefined;
    return BigNumber.sum(...balances)
      .dp(6, BigNumber.ROUND_HALF_UP)
      .toFormat();
  };
  return Object.fromEntries(YIELD_SYMBOLS.map((symbol) => [symbol, sumOf(symbol)]));
}

export function getApiBalancesBySymbol({ items }: VornBalancesAnswer): Balances {
  const find = (symbol: string) => {
    // Both the asset id and the symbol must match, so another asset that merely carries the symbol
    // is not picked up.
    const item = items.find(
      ({ assetId, symbol: named }) => assetId.toUpperCase() === symbol && named.toUpperCase() === symbol,
    );
    if (item?.status !== 'AVAILABLE' || item.balanceRaw === null || item.decimals === null) return undefined;
    const { balanceRaw, decimals } = item;
    return orElse(() => formatVornRawAmount(balanceRaw, decimals), undefined);
  };
  return Object.fromEntries(YIELD_SYMBOLS.map((symbol) => [symbol, find(symbol)]));
}

export function formatVornPromotionRate(rateNumerator?: string | number, rateDenominator?: string | number): string {
  // An empty string stops here, but the string '0' goes on: '0' of '100' gives 0%.
  if (!rateNumerator || !rateDenominator) return UNKNOWN_AMOUNT;
  const rate = new BigNumber(rateNumerator).div(rateDenominator).times(100);
  // Catches division by zero, which BigNumber answers with Infinity or NaN instead of throwing. 2
  // of 3 passes and becomes 66.6667%.
  if (!rate.isFinite() || rate.isNegative()) return UNKNOWN_AMOUNT;
  return formatPercent(rate.toNumber(), { maximumFractionDigits: 4 });
}

export const privateEarningsCategory = (key: string): string | undefined =>
  isEarningsKey(key) ? EARNINGS_CATEGORIES[key].entryType : undefined;

/**
 * The private summaries are named by entry type, so 'referral' looks for REFERRAL_REWARD and not
 * for SHARING.
 */
export const privateCategorySummary = (summaries: readonly VornPrivatePointsCategory[] | undefined, key: string) =>
  summaries?.find(({ category }) => category === privateEarningsCategory(key));

const ENTRY_KEYS = new Map<string, TextKey>([
  ['V5_MIGRATION_OPENING', 'private_points.entries.migration'],
  ['BASE_REWARD', 'private_points.entries.base'],
  ['REFERRAL_REWARD', 'private_points.entries.referral'],
  ['TEAM_REWARD', 'private_points.entries.team'],
  ['COMPOUND_REWARD', 'private_points.entries.compound'],
  ['CLAIM_CONVERTED', 'private_points.entries.withdrawal'],
]);

/**
 * The type must match exactly, unlike in sourceLabel, which trims and ignores case. Anything else
 * gets the general label.
 */
export const privateEntryLabel = ({ entryType }: Pick<VornPrivatePointsEntry, 'entryType'>): string =>
  strings(ENTRY_KEYS.get(entryType) ?? 'private_points.entries.other');

export function formatLedgerAmount({ status, amountRaw, decimals, assetId }: VornEarningsLedgerItem): string {
  return orElse(() => {
    const short = formatVornRawAmount(amountRaw, decimals);
    // A tiny amount can shorten to '0'. It is then written in full, so 5 raw units at 18 decimals
    // read 0.000000000000000005.
    const amount = short === '0' ? formatVornInputAmount(amountRaw, decimals) : short;
    return `${status === 'REVERSED' ? '' : '+'}${amount} ${assetId}`;
  }, UNKNOWN_AMOUNT);
}

/** The entry's dollar value at the time it was earned, when it can be determined; else its amount. */
export function formatLedgerEarning(item: VornEarningsLedgerItem): string {
  return orElse(() => getEarningInDollars(item), undefined) ?? formatLedgerAmount(item);
}

/**
 * Tries three sources in turn: the basis of a credited earning, then points, then a recalculation
 * of a daily settlement. Returns undefined if none applies, and may throw on malformed numbers,
 * which the caller catches.
 */
function getEarningInDollars({ sourceType, amountRaw, pointsAmountRaw, calculation }: VornEarningsLedgerItem) {
  if (!calculation) return undefined;
  const { basisAsset, basisAmountRaw, basisDecimals, pointDecimals, snapshotSource } = calculation;
  // A missing asset counts as USDT for the label only; the settlement check below needs basisAsset
  // to be exactly 'USDT'.
  const asset = (basisAsset ?? 'USDT').toUpperCase();
  const hasBasis = basisAmountRaw !== undefined && basisDecimals !== undefined;
  if (sourceType.trim().toUpperCase() === 'EARNINGS_CREDITED' && hasBasis) {
    return `${formatVornInputAmount(basisAmountRaw, basisDecimals)} ${asset === 'USDT' ? 'U' : asset}`;
  }
  // The points left after the cap take precedence over the entry's own points.
  const points = calculation.pointsAfterCapRaw ?? pointsAmountRaw;
  if (points && pointDecimals !== undefined) return `${formatVornInputAmount(points, pointDecimals)} U`;

  const { rateNumerator, rateDenominator, historicalRateNumerator, historicalRateDenominator } = calculation;
  const isSettled = snapshotSource === 'DAILY_SETTLED' && basisAsset === 'USDT' && hasBasis;
  const hasRates = rateNumerator && rateDenominator && historicalRateNumerator && historicalRateDenominator;
  if (!isSettled || !hasRates) return undefined;
  // BigInt division drops the remainder, so the order of steps matters: `earned` is cut to whole
  // raw units before the historical rate is applied. A denominator of '0' throws and leads to the
  // fallback.
  const earned = (BigInt(basisAmountRaw) * BigInt(rateNumerator)) / BigInt(rateDenominator);
  const paid = (earned * BigInt(historicalRateNumerator)) / BigInt(historicalRateDenominator);
  // The dollar value counts only if the recalculated payment equals the entry's amount to the last
  // raw unit. 250 USDT at 1/100 gives 2.5 U, provided that the second rate turns it into exactly
  // amountRaw.
  return paid === BigInt(amountRaw) ? `${formatVornInputAmount(earned, basisDecimals)} U` : undefined;
}

const SOURCE_KEYS = new Map<string, TextKey>([
  ['BASE_REWARD', 'yield.ledger.sources.base_reward'],
  ['EARNINGS_CREDITED', 'yield.categories.onchain_contribution'],
  ['REFERRAL_REWARD', 'yield.ledger.sources.referral_reward'],
  ['TEAM_REWARD', 'yield.ledger.sources.team_reward'],
  ['COMMUNITY_LEVEL', 'yield.ledger.sources.team_reward'],
  ['COMPOUND_REWARD', 'yield.ledger.sources.compound_reward'],
]);

export function sourceLabel({ sourceType }: Pick<VornEarningsLedgerItem, 'sourceType'>): string {
  const source = sourceType.trim();
  const key = SOURCE_KEYS.get(source.toUpperCase());
  // An unknown source is shown as its trimmed text, and only a blank one gets the "unknown" label.
  return key ? strings(key) : source || strings('yield.ledger.source_unknown');
}

/**
 * Replaces a thrown error only. If `read` returns undefined, that is passed on, which
 * formatLedgerEarning relies on for its `??`.
 */
function orElse<Value, Other>(read: () => Value, other: Other): Value | Other {
  try {
    return read();
  } catch {
    return other;
  }
}
