import type { Hex } from '@nembra/primitives';
import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { CHAIN_ID_ARBITRUM, CHAIN_ID_MAINNET, CHAIN_ID_POLYGON, NATIVE_TOKEN_ADDRESS } from '../../constants';
import { getNativeToken } from '../../utils/tokens';

export type FiatAsset = { address: Hex; chainId: Hex };

export const DEFAULT_FIAT_CURRENCY = 'USD';
export const ETH_MAINNET_FIAT_ASSET: FiatAsset = { address: NATIVE_TOKEN_ADDRESS, chainId: CHAIN_ID_MAINNET };

/** The asset to buy for each transaction type, which is then converted into the required token. */
export const FIAT_ASSET_ID_BY_TX_TYPE: Readonly<Partial<Record<TransactionType, FiatAsset>>> = {
  [TransactionType.moneyAccountDeposit]: ETH_MAINNET_FIAT_ASSET,
  [TransactionType.perpsDeposit]: { address: NATIVE_TOKEN_ADDRESS, chainId: CHAIN_ID_ARBITRUM },
  [TransactionType.predictDeposit]: { address: getNativeToken(CHAIN_ID_POLYGON), chainId: CHAIN_ID_POLYGON },
};

export const FIAT_ENABLED_TYPES: readonly TransactionType[] = [
  TransactionType.moneyAccountDeposit,
  TransactionType.perpsDeposit,
  TransactionType.predictDeposit,
];

/** For a batch, the first call whose type has an asset to buy decides. */
export function deriveFiatAssetForFiatPayment({
  nestedTransactions = [],
  type,
}: Pick<TransactionMeta, 'nestedTransactions' | 'type'>): FiatAsset | undefined {
  const types = [type, ...nestedTransactions.map((call) => call.type)];
  return types.map((one) => one && FIAT_ASSET_ID_BY_TX_TYPE[one]).find(Boolean);
}
