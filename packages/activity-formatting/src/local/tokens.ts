import { DecimalsSchema, detail, LabelSchema, toAssetId, toEvmCaipChainId } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import * as v from 'valibot';
import { describeNativeAsset, getKnownTokenMetadata } from '../knownTokens';
import type { ActivityDirection, ActivityTokenAmount, LocalTransactionGroup } from '../types';
import { readWholeNumber, withoutAbsent } from '../values';

const TransferInformationSchema = v.object({
  amount: detail(v.pipe(v.union([v.string(), v.number()]), v.transform(String))),
  contractAddress: detail(v.string()),
  decimals: detail(DecimalsSchema),
  symbol: detail(LabelSchema),
  /** The purpose of a call from the wallet's staking screens, which its data doesn't show. */
  step: detail(v.picklist(['stake', 'unstake'])),
});

/** The details that the creator of a payment has recorded. */
export function readTransferInformation({ transferInformation }: TransactionMeta) {
  return transferInformation && v.parse(TransferInformationSchema, transferInformation);
}

/** An amount of the chain's coin; undefined without both an amount and a symbol. */
export function getNativeTokenAmount(
  { initialTransaction, nativeAssetSymbol }: LocalTransactionGroup,
  direction: ActivityDirection,
  amount: string | undefined,
): ActivityTokenAmount | undefined {
  const coin = describeNativeAsset(toEvmCaipChainId(initialTransaction.chainId), nativeAssetSymbol);
  if (!coin.symbol && !readWholeNumber(amount)) return undefined;
  return withoutAbsent({ direction, ...coin, amount });
}

/** An amount of the token at an address, with the best known symbol and decimals. */
export function getContractToken(
  { initialTransaction, contractTokenMetadata }: LocalTransactionGroup,
  { address, direction, amount }: { address: string | undefined; direction: ActivityDirection; amount?: string },
): ActivityTokenAmount | undefined {
  if (!address) return undefined;
  const chainId = toEvmCaipChainId(initialTransaction.chainId);
  const noted = readTransferInformation(initialTransaction);
  const known = getKnownTokenMetadata(chainId, address);
  return withoutAbsent({
    direction,
    // Prefer the signed amount to the recorded one.
    amount: amount ?? noted?.amount,
    decimals: noted?.decimals ?? contractTokenMetadata?.decimals ?? known?.decimals,
    symbol: noted?.symbol ?? contractTokenMetadata?.symbol ?? known?.symbol,
    assetId: toAssetId(address, chainId),
  });
}
