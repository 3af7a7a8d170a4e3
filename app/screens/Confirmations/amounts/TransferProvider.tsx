import type { BigNumber } from 'bignumber.js';
import { createContext, type ReactNode, useContext } from 'react';
import { AssetType } from '~/constants/tokens';
import { locale } from '~/locales/i18n';
import { formatAmountMaxPrecision } from '~/util/amounts';
import { calcTokenAmount } from '~/util/transactions';
import { readTransfer, type Transfer } from '../request/readTransfer';
import { useTransactionMetadataOrThrow } from '../request/useTransactionMetadataRequest';
import { useERC20TokenBalance } from '../tokens/useERC20TokenBalance';
import { type TokenAsset, useTokenAsset } from '../tokens/useTokenAsset';
import { useAccountNativeBalance } from './useAccountNativeBalance';

export type TokenAmount = Transfer & {
  asset: TokenAsset;
  /** The exact amount in whole tokens. Absent for a collectible, and if the token's decimals are not known. */
  amountText?: string;
  fiatValue?: BigNumber;
  /** The sender's balance, in the smallest unit. */
  balance?: bigint;
};

const Context = createContext<TokenAmount | undefined>(undefined);

/** Reads the transfer once, so that the amount, the rows and the alerts agree. */
export function TransferProvider({ children }: { children: ReactNode }) {
  const transaction = useTransactionMetadataOrThrow();
  const transfer = readTransfer(transaction);
  const { from } = transaction.txParams;
  const asset = useTokenAsset(transfer?.tokenAddress);
  const coins = useAccountNativeBalance(transaction.chainId, from);
  const { tokenBalance } = useERC20TokenBalance(
    asset.type === AssetType.ERC20 ? transfer?.tokenAddress : undefined,
    from,
    transaction.networkClientId,
  );
  const balance = transfer?.tokenAddress ? tokenBalance : coins.isKnown && coins.balanceWeiInHex;
  return (
    <Context value={transfer && describe(transfer, asset, balance ? BigInt(balance) : undefined)}>{children}</Context>
  );
}

/** The transfer in the current transaction; undefined for any other transaction. */
export const useTokenAmount = () => useContext(Context);

/**
 * `transferFrom` looks the same for tokens and collectibles: only the contract tells whether its number is an amount or
 * an id.
 */
export function resolveTransfer(transfer: Transfer, asset: TokenAsset): Transfer {
  if (asset.type !== AssetType.ERC721) return transfer;
  return { ...transfer, amount: 1n, tokenId: transfer.tokenId ?? transfer.amount };
}

function describe(read: Transfer, asset: TokenAsset, balance: bigint | undefined): TokenAmount {
  const transfer = resolveTransfer(read, asset);
  if (asset.decimals === undefined || transfer.tokenId !== undefined) return { ...transfer, asset };
  const amount = calcTokenAmount(transfer.amount, asset.decimals);
  const amountText = formatAmountMaxPrecision(locale, amount);
  return { ...transfer, asset, amountText, fiatValue: asset.fiatRate?.times(amount), balance };
}
