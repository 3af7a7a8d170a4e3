import { areAddressesEqual, withoutUndefined } from '@nembra/primitives';
import type { VornPublicConfig } from '../config/types';
import {
  fieldsOf,
  isAbsent,
  readOptional,
  requireVornAddress,
  requireVornBusinessEpoch,
  requireVornDateTime,
  requireVornDecimals,
  requireVornLabel,
  requireVornObject,
  requireVornRawAmount,
  requireVornString,
} from '../fields';
import { invalidVornField, VornApiError } from '../VornApiError';
import { parseSnapshot, type VornSnapshot } from './snapshot';

export type VornBusinessScope = { businessEpoch: string };

export type VornEarningsCategory = {
  category: string;
  status: string;
  ledgerStatus?: string;
  amountRaw: string | null;
  decimals: number | null;
  assetId?: string;
};

export type VornEarningsSummary = {
  businessScope?: VornBusinessScope;
  wallet: string;
  totalsByAsset: { assetId: string; symbol: string; decimals: number; amountRaw: string }[];
  categories: VornEarningsCategory[];
  valuation: {
    assetId: string;
    decimals: number;
    amountRaw: string;
    rateNumerator: string;
    rateDenominator: string;
    rateVersion: string;
    valuedAt: string;
  } | null;
  poolAssetsVornRaw?: string;
  snapshot: VornSnapshot;
  withdrawableVornRaw?: string;
};

export type VornEarningsCalculation = {
  basisAsset?: string;
  basisAmountRaw?: string;
  basisDecimals?: number;
  pointsAfterCapRaw?: string;
  pointDecimals?: number;
  snapshotSource?: string;
  rateNumerator?: string;
  rateDenominator?: string;
  historicalRateNumerator?: string;
  historicalRateDenominator?: string;
};

export type VornEarningsLedgerItem = {
  id: string;
  sourceType: string;
  status: string;
  amountRaw: string;
  decimals: number;
  assetId: string;
  pointsAmountRaw?: string;
  calculation?: VornEarningsCalculation;
  occurredAt: string;
};

export type VornEarningsLedgerPage = {
  businessScope?: VornBusinessScope;
  items: VornEarningsLedgerItem[];
  nextCursor: string | null;
  hasMore: boolean;
  ledgerRefreshing?: boolean;
};

export function parseVornEarningsSummary(
  answer: unknown,
  config: VornPublicConfig,
  expectedWallet?: string,
): VornEarningsSummary {
  const data = requireVornObject(answer, 'earnings summary');
  const businessScope = readVornV5EarningsScope(data, config);
  const wallet = requireVornAddress(data.wallet, 'earnings summary wallet');
  if (expectedWallet && !areAddressesEqual(wallet, expectedWallet)) {
    throw new VornApiError('VORN earnings summary wallet is invalid');
  }
  if (!Array.isArray(data.totalsByAsset)) throw invalidVornField('earnings totalsByAsset');
  if (!Array.isArray(data.categories)) throw invalidVornField('earnings categories');
  if (!Object.hasOwn(data, 'valuation')) throw invalidVornField('earnings valuation');
  const poolAssetsVornRaw = readOptional(requireVornRawAmount, data.poolAssetsVornRaw, 'pool assets VORN');
  const snapshot = parseSnapshot(data.snapshot, 'earnings snapshot', config);
  const totalsByAsset = data.totalsByAsset.map(parseTotal);
  const valuation = parseValuation(data.valuation);
  const categories = data.categories.map(parseCategory);
  const withdrawableVornRaw = readOptional(requireVornRawAmount, data.withdrawableVornRaw, 'withdrawable VORN');
  return withoutUndefined({
    businessScope,
    wallet,
    totalsByAsset,
    categories,
    valuation,
    poolAssetsVornRaw,
    snapshot,
    withdrawableVornRaw,
  });
}

/** The accounting period of a response, if it names one. It must be the current period. */
export function readVornV5EarningsScope(
  { businessEpoch }: Record<string, unknown>,
  config: VornPublicConfig,
): VornBusinessScope | undefined {
  const epoch = readOptional(requireVornBusinessEpoch, businessEpoch, 'earnings business epoch');
  if (epoch && config.businessEpoch && epoch !== config.businessEpoch) {
    throw new VornApiError('VORN business scope changed', 'BUSINESS_SCOPE_CHANGED');
  }
  return epoch ? { businessEpoch: epoch } : undefined;
}

function parseTotal(item: unknown, index: number): VornEarningsSummary['totalsByAsset'][number] {
  const { required } = fieldsOf(item, `earnings totalsByAsset ${index}`);
  return {
    assetId: required('assetId', requireVornString),
    symbol: required('symbol', requireVornString),
    decimals: required('decimals', requireVornDecimals),
    amountRaw: required('amountRaw', requireVornRawAmount),
  };
}

function parseValuation(value: unknown): VornEarningsSummary['valuation'] {
  if (value === null) return null;
  const { required } = fieldsOf(value, 'earnings valuation');
  const rateDenominator = required('rateDenominator', requireVornRawAmount);
  if (BigInt(rateDenominator) === 0n) throw invalidVornField('earnings valuation denominator');
  return {
    assetId: required('assetId', requireVornString),
    decimals: required('decimals', requireVornDecimals),
    amountRaw: required('amountRaw', requireVornRawAmount),
    rateNumerator: required('rateNumerator', requireVornRawAmount),
    rateDenominator,
    rateVersion: required('rateVersion', requireVornString),
    valuedAt: required('valuedAt', requireVornDateTime),
  };
}

function parseCategory(item: unknown, index: number): VornEarningsCategory {
  const { required, optional } = fieldsOf(item, `earnings category ${index}`);
  return withoutUndefined({
    category: required('category', requireVornString),
    status: required('status', requireVornString),
    ledgerStatus: optional('ledgerStatus', requireVornString),
    amountRaw: optional('amountRaw', requireVornRawAmount) ?? null,
    decimals: optional('decimals', requireVornDecimals) ?? null,
    assetId: optional('assetId', requireVornString),
  });
}

export function parseVornEarningsLedgerPage(answer: unknown, config: VornPublicConfig): VornEarningsLedgerPage {
  const data = requireVornObject(answer, 'earnings ledger');
  const businessScope = readVornV5EarningsScope(data, config);
  const { items, hasMore, ledgerRefreshing } = data;
  if (!Array.isArray(items) || typeof hasMore !== 'boolean') throw invalidVornField('earnings ledger page');
  const isAtEnd = data.nextCursor === null || data.nextCursor === '';
  const nextCursor = isAtEnd ? null : requireVornString(data.nextCursor, 'earnings ledger nextCursor');
  if (hasMore !== Boolean(nextCursor)) throw new VornApiError('Inconsistent VORN earnings ledger cursor');
  return withoutUndefined({
    businessScope,
    items: items.map(parseLedgerItem),
    nextCursor,
    hasMore,
    ledgerRefreshing: typeof ledgerRefreshing === 'boolean' ? ledgerRefreshing : undefined,
  });
}

function parseLedgerItem(item: unknown, index: number): VornEarningsLedgerItem {
  const label = `earnings ledger item ${index}`;
  const { required, optional, data } = fieldsOf(item, label);
  return withoutUndefined({
    id: required('id', requireVornString),
    sourceType: isAbsent(data.sourceType) || data.sourceType === '' ? '' : required('sourceType', requireVornLabel),
    status: required('status', requireVornString),
    amountRaw: required('amountRaw', requireVornRawAmount),
    decimals: required('decimals', requireVornDecimals),
    assetId: required('assetId', requireVornLabel),
    pointsAmountRaw: optional('pointsAmountRaw', requireVornRawAmount),
    calculation: optional('calculation', parseCalculation),
    occurredAt: required('occurredAt', requireVornDateTime),
  });
}

function parseCalculation(value: unknown, label: string): VornEarningsCalculation {
  const { optional } = fieldsOf(value, label);
  return withoutUndefined({
    basisAsset: optional('basisAsset', requireVornLabel),
    basisAmountRaw: optional('basisAmountRaw', requireVornRawAmount),
    basisDecimals: optional('basisDecimals', requireVornDecimals),
    pointsAfterCapRaw: optional('pointsAfterCapRaw', requireVornRawAmount),
    pointDecimals: optional('pointDecimals', requireVornDecimals),
    snapshotSource: optional('snapshotSource', requireVornString),
    rateNumerator: optional('rateNumerator', requireVornRawAmount),
    rateDenominator: optional('rateDenominator', requireVornRawAmount),
    historicalRateNumerator: optional('historicalRateNumerator', requireVornRawAmount),
    historicalRateDenominator: optional('historicalRateDenominator', requireVornRawAmount),
  });
}
