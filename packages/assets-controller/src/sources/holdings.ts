/*
 * Turns pairs of account and asset into questions for the nodes, and the amounts that were read
 * into balances by account. Amounts are matched to holdings by position alone, so both lists must
 * have the same order.
 */
import {
  type CaipAssetType,
  fromTokenMinimalUnit,
  type Hex,
  type InternalAccount,
  isValidDecimals,
} from '@nembra/primitives';
import type { BalanceQuestion } from '../rpc/multicall';
import type { AssetInfo, DataResponse } from '../types';
import { getTokenAddress } from './TokenDirectory';

export type Holding = { account: InternalAccount; assetId: CaipAssetType };

/**
 * The cast does not check the address, so only accounts with a hex address may be passed in.
 */
export function toQuestion({ account, assetId }: Holding): BalanceQuestion {
  return { owner: account.address as Hex, token: getTokenAddress(assetId) };
}

/** Leaves out assets that could not be read or have no decimals: a malformed answer must never empty a balance. */
export function toBalances(
  holdings: Holding[],
  amounts: (bigint | undefined)[],
  getInfo: (assetId: CaipAssetType) => AssetInfo | undefined,
): DataResponse['assetsBalance'] {
  const balances: DataResponse['assetsBalance'] = {};
  for (const [index, { account, assetId }] of holdings.entries()) {
    const [amount, decimals] = [amounts[index], getInfo(assetId)?.decimals];
    // An amount of zero passes this check and is stored; only undefined counts as not read.
    if (amount === undefined || !isValidDecimals(decimals)) continue;
    balances[account.id] ??= {};
    balances[account.id]![assetId] = { amount: fromTokenMinimalUnit(amount, decimals) };
  }
  return balances;
}

/**
 * Accounts without holdings get no entry, and a holding that occurs twice is listed twice.
 */
export function toAssetIdsByAccount(holdings: Holding[]): Record<string, CaipAssetType[]> {
  const assetIds: Record<string, CaipAssetType[]> = {};
  for (const { account, assetId } of holdings) {
    assetIds[account.id] ??= [];
    assetIds[account.id]!.push(assetId);
  }
  return assetIds;
}
