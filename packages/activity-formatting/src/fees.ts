/*
 * Works out which fee an activity item shows: a sponsored one, one paid in a token, or the network
 * fee from gas and price. For a local group the sponsored fee is decided first, then a token fee,
 * and the network fee remains when neither applies. Amounts stay whole numbers of the smallest
 * unit, kept as text, and `undefined` means that no fee can be told. A sponsored fee found locally
 * can later be carried over to another item for the same list.
 */
import type { AccountTransaction } from '@nembra/api-platform-client';
import { type CaipChainId, isNativeAddress, isSameHex, toAssetId, toEvmCaipChainId } from '@nembra/primitives';
import { type TransactionMeta, TransactionStatus, TransactionType } from '@nembra/transaction-controller';
import { nativeTokenDecimals } from './constants';
import type { AssetDescription } from './knownTokens';
import { type ActivityFee, type ActivityItem, GAS_FEE_SPONSORED, type LocalTransactionGroup } from './types';
import { readWholeNumber, withoutAbsent } from './values';

const { failed, dropped, rejected, cancelled } = TransactionStatus;
/**
 * In these states a chosen gas token gives no token fee.
 */
const UNPAID_STATUSES: readonly TransactionStatus[] = [failed, dropped, rejected, cancelled];

type FeeGroup = Pick<LocalTransactionGroup, 'initialTransaction' | 'primaryTransaction' | 'isHardwareWalletAccount'>;

/** The fees of a local transaction. A fee paid in a token replaces the one in the chain's coin. */
export function getLocalActivityFees(group: FeeGroup, nativeAsset: AssetDescription): ActivityFee[] | undefined {
  const { primaryTransaction } = group;
  const fees = getLocalTransactionFees(group, nativeAsset);
  // Must come before the token lookup, or a selected token would replace the sponsored fee.
  if (fees?.[0]?.type === GAS_FEE_SPONSORED) return fees;
  const tokenFee = getLocalGasTokenFee({
    ...primaryTransaction,
    chainId: toEvmCaipChainId(primaryTransaction.chainId),
  });
  return tokenFee ? [tokenFee] : fees;
}

export function getLocalTransactionFees(
  { initialTransaction, primaryTransaction, isHardwareWalletAccount }: FeeGroup,
  nativeAsset: AssetDescription,
): ActivityFee[] | undefined {
  // Either record can carry the flag. If the primary one has it, its own status decides whether
  // the sponsoring counts, otherwise that of the initial one.
  const transaction = primaryTransaction.isGasFeeSponsored ? primaryTransaction : initialTransaction;
  if (isTransactionGasFeeSponsored({ transaction, isHardwareWalletAccount })) return [{ type: GAS_FEE_SPONSORED }];
  const { txReceipt, txParams } = primaryTransaction;
  // The price in the receipt goes before the one in the request. Without `gasUsed` from a receipt
  // the result is `undefined`, not a zero fee.
  return toNetworkFees(
    txReceipt?.gasUsed,
    txReceipt?.effectiveGasPrice ?? txParams.gasPrice,
    nativeAsset,
    txReceipt?.l1Fee,
  );
}

export function getApiTransactionFees(
  { gasUsed, effectiveGasPrice }: AccountTransaction,
  nativeAsset: AssetDescription,
): ActivityFee[] | undefined {
  return toNetworkFees(gasUsed, effectiveGasPrice, nativeAsset);
}

export function isTransactionGasFeeSponsored({
  transaction,
  isHardwareWalletAccount = false,
}: {
  transaction: TransactionMeta | undefined;
  isHardwareWalletAccount?: boolean;
}): boolean {
  if (!transaction?.isGasFeeSponsored || isHardwareWalletAccount) return false;
  const { type, status, txReceipt } = transaction;
  // These transactions don't count as sponsored even with the flag set.
  if (type === TransactionType.revokeDelegation || status === rejected || status === dropped) return false;
  // A failed transaction counts only if its receipt has a gas amount, which shows that it ran and
  // cost something.
  return status !== failed || txReceipt?.gasUsed !== undefined;
}

export function getLocalGasTokenFee({
  selectedGasFeeToken,
  gasFeeTokens,
  chainId,
  status,
}: Pick<TransactionMeta, 'selectedGasFeeToken' | 'gasFeeTokens' | 'status'> & { chainId: CaipChainId }):
  | ActivityFee
  | undefined {
  // A fee in the chain's own coin is left to the network fee.
  if (isNativeAddress(selectedGasFeeToken) || UNPAID_STATUSES.includes(status)) return undefined;
  const token = findGasFeeToken({ selectedGasFeeToken, gasFeeTokens });
  const amount = readWholeNumber(token?.amount);
  // An amount that can't be read also gives `undefined`, so `getLocalActivityFees` falls back to
  // the network fee.
  if (!token || amount === undefined) return undefined;
  const { decimals, symbol, tokenAddress } = token;
  const assetId = toAssetId(tokenAddress, chainId);
  return withoutAbsent({ type: 'gasToken', amount: String(amount), decimals, symbol, assetId });
}

/** Finds the token that pays the fee, with the price that the user approved. */
export const findGasFeeToken = ({
  selectedGasFeeToken,
  gasFeeTokens,
}: Pick<TransactionMeta, 'selectedGasFeeToken' | 'gasFeeTokens'>) =>
  gasFeeTokens?.find(({ tokenAddress }) => isSameHex(tokenAddress, selectedGasFeeToken));

/**
 * Copies a sponsored fee from the local item (`source`) to `target`, which then shows no network fee. Only the wallet
 * knows that the fee was sponsored.
 */
export function mergeActivityItemSponsoredFees(source: ActivityItem, target: ActivityItem): ActivityItem {
  const sponsored = source.data.fees?.filter(({ type }) => type === GAS_FEE_SPONSORED) ?? [];
  // Without a fee list in the target there is nothing to replace, and the same object is returned.
  if (sponsored.length === 0 || !target.data.fees) return target;
  // Old sponsored entries are removed too, so merging twice doesn't double them. A target with a
  // base and a gasToken fee ends with the sponsored and the gasToken fee.
  const others = target.data.fees.filter(({ type }) => type !== 'base' && type !== GAS_FEE_SPONSORED);
  return { ...target, data: { ...target.data, fees: [...sponsored, ...others] } };
}

function toNetworkFees(
  gasUsed: string | undefined,
  pricePerGas: string | undefined,
  nativeAsset: AssetDescription,
  layer1Fee?: string,
): ActivityFee[] | undefined {
  const gas = readWholeNumber(gasUsed);
  const priceWei = readWholeNumber(pricePerGas);
  // Both numbers are needed, while a layer 1 fee that is absent counts as 0. For example, 21000
  // gas at 1000000000 wei with a layer 1 fee of 500 gives "21000000000500".
  if (gas === undefined || priceWei === undefined) return undefined;
  // Add the layer 1 fee that a rollup charges beside the gas.
  const amount = String(gas * priceWei + (readWholeNumber(layer1Fee) ?? 0n));
  // The asset is spread last, so its own decimals replace the default.
  return [{ type: 'base', amount, decimals: nativeTokenDecimals, ...nativeAsset }];
}
