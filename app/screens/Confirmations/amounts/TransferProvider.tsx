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
  /** Exact, in whole tokens. Absent for a collectible, and when the token's decimals are not known. */
  amountText?: string;
  fiatValue?: BigNumber;
  /** What the owner has, in the smallest unit. */
  balance?: bigint;
};

const Context = createContext<TokenAmount | undefined>(undefined);

/** Looks up once what a transfer moves, so that the figure, the rows and the alerts cannot disagree. */
export function TransferProvider({ children }: { children: ReactNode }) {
  const transaction = useTransactionMetadataOrThrow();
  const transfer = readTransfer(transaction);
  const asset = useTokenAsset(transfer?.tokenAddress);
  const coins = useAccountNativeBalance(transaction.chainId, transfer?.owner);
  const { tokenBalance } = useERC20TokenBalance(
    asset.type === AssetType.ERC20 ? transfer?.tokenAddress : undefined,
    transfer?.owner,
    transaction.networkClientId,
  );
  const balance = transfer?.tokenAddress ? tokenBalance : coins.isKnown && coins.balanceWeiInHex;
  return (
    <Context value={transfer && describe(transfer, asset, balance ? BigInt(balance) : undefined)}>{children}</Context>
  );
}

/** What the transaction of the confirmation transfers; nothing when it is no transfer. */
export const useTokenAmount = () => useContext(Context);

/** `transferFrom` reads the same for tokens and collectibles: only the contract tells whether its number is an amount or an id. */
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
