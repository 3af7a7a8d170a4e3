import { areAddressesEqual, type Hex } from '@nembra/primitives';
import type { GasFeeToken, NestedTransaction } from '@nembra/transaction-controller';
import type { BigNumber } from 'bignumber.js';
import { NATIVE_DECIMALS, NATIVE_TOKEN_ADDRESS } from '~/constants/tokens';
import { getTransferTransaction } from '~/core/RelayedPayments';
import { locale } from '~/locales/i18n';
import { formatAmount } from '~/util/amounts';
import { calcTokenAmount } from '~/util/transactions';
import { useAccountNativeBalance } from '../amounts/useAccountNativeBalance';
import { useFiatFormatter } from '../amounts/useFiatFormatter';
import { toCoins, useNativeCurrency } from '../amounts/useNativeCurrency';
import { useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';
import { useTokenAsset } from '../tokens/useTokenAsset';
import { useFeeCalculations } from './useFeeCalculations';

export const RATE_WEI_NATIVE = '0xDE0B6B3A7640000';

export type GasFeeTokenEntry = GasFeeToken & {
  amountFormatted: string;
  balanceFormatted: string;
  amountFiat?: string;
  fiatValue?: BigNumber;
  balanceFiat?: string;
  /**
   * The transfer that pays the fee. Absent when the network deducts the fee itself: a transfer to the placeholder
   * recipient would burn it.
   */
  transferTransaction?: NestedTransaction;
};

/** A token that can pay the transaction's fee, with its display texts. */
export function useGasFeeToken({ tokenAddress }: { tokenAddress?: Hex }): GasFeeTokenEntry | undefined {
  const transaction = useTransactionMetadataRequest();
  const native = useNativeGasFeeToken();
  const { fiatRate: coinRate } = useNativeCurrency(transaction?.chainId);
  const offered = transaction?.gasFeeTokens?.find((token) => areAddressesEqual(token.tokenAddress, tokenAddress));
  const asset = useTokenAsset(offered?.tokenAddress);
  const formatFiat = useFiatFormatter();
  const token = offered ?? (tokenAddress === NATIVE_TOKEN_ADDRESS ? native : undefined);
  if (!token) return undefined;
  // The relay could understate its fee with false decimals or prices, so the wallet's own data take precedence.
  const { decimals = token.decimals, fiatRate } = offered ? asset : {};
  const symbol = offered && !asset.isPending ? asset.displayName : token.symbol;
  const toTokens = (amount: Hex) => calcTokenAmount(BigInt(amount), decimals);
  const format = (amount: Hex) => formatAmount(locale, toTokens(amount));
  const toFiat = (amount: Hex) =>
    fiatRate?.times(toTokens(amount)) ??
    coinRate?.times(toCoins((BigInt(amount) * BigInt(token.rateWei)) / 10n ** BigInt(token.decimals)));
  const fiatValue = toFiat(token.amount);
  const balanceValue = toFiat(token.balance);
  return {
    ...token,
    decimals,
    symbol,
    amountFormatted: format(token.amount),
    balanceFormatted: format(token.balance),
    amountFiat: fiatValue && formatFiat(fiatValue),
    fiatValue,
    balanceFiat: balanceValue && formatFiat(balanceValue),
    transferTransaction: offered && getTransferTransaction(offered),
  };
}

export function useSelectedGasFeeToken(): GasFeeTokenEntry | undefined {
  return useGasFeeToken({ tokenAddress: useTransactionMetadataRequest()?.selectedGasFeeToken });
}

function useNativeGasFeeToken(): GasFeeToken {
  const transaction = useTransactionMetadataRequest();
  const { from, gas = '0x0', maxFeePerGas = '0x0', maxPriorityFeePerGas = '0x0' } = transaction?.txParams ?? {};
  return {
    amount: useFeeCalculations(transaction).preciseNativeFeeInHex,
    balance: useAccountNativeBalance(transaction?.chainId, from).balanceWeiInHex,
    symbol: useNativeCurrency(transaction?.chainId).symbol,
    decimals: NATIVE_DECIMALS,
    gas,
    gasTransfer: '0x0',
    maxFeePerGas,
    maxPriorityFeePerGas,
    rateWei: RATE_WEI_NATIVE,
    recipient: NATIVE_TOKEN_ADDRESS,
    tokenAddress: NATIVE_TOKEN_ADDRESS,
  };
}
