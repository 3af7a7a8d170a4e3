import { getNativeTokenAddress } from '@nembra/primitives';
import type { TransactionPayData, TransactionPayQuote } from '@nembra/transaction-pay-controller';
import { isMatchingPayToken } from '~/util/pay';
import { isAmountStale } from '../state/isAmountStale';

export type PayObstacle = 'too_little' | 'too_little_for_fee' | 'no_price' | 'no_quote';

/** Whether the payment needs another service, and therefore a quote. */
const needsQuotes = ({ fiatPayment, sourceAmounts = [] }: TransactionPayData) =>
  sourceAmounts.length > 0 || fiatPayment.selectedPaymentMethodId !== undefined;

/** Why the payment cannot be made, judged by the account's balances and the quotes. */
export function getPayObstacle(data: TransactionPayData, coinBalanceRaw?: bigint): PayObstacle | undefined {
  if (isAmountStale(data)) return undefined;
  if (data.isUnpriced && !data.fiatPayment.selectedPaymentMethodId) return 'no_price';
  if (!needsQuotes(data)) return undefined;
  const { fiatPayment, isLoading, isMaxAmount, isPostQuote, paymentToken, quotes = [] } = data;
  const isFromBalance = paymentToken && !isPostQuote && !fiatPayment.selectedPaymentMethodId;
  const balance = BigInt(paymentToken?.balanceRaw ?? 0);
  const asked = sum((data.sourceAmounts ?? []).map(({ sourceAmountRaw }) => sourceAmountRaw));
  if (isFromBalance && !isMaxAmount && asked > balance) return 'too_little';
  if (isLoading) return undefined;
  if (quotes.length === 0) return 'no_quote';
  if (!isFromBalance) return undefined;

  const spent = sum(quotes.map(({ sourceAmount }) => sourceAmount.raw));
  const feeInToken = sum(quotes.filter(paysFeeInToken).map(getFee));
  const feeInCoin = sum(quotes.filter((quote) => !paysFeeInToken(quote)).map(getFee));
  if (spent + feeInToken > balance) return 'too_little';
  const { chainId } = paymentToken;
  const isCoin = isMatchingPayToken(paymentToken, { address: getNativeTokenAddress(chainId), chainId });
  const coins = isCoin ? balance - spent : coinBalanceRaw;
  // A balance that could not be read is not treated as zero.
  return coins !== undefined && feeInCoin > coins ? 'too_little_for_fee' : undefined;
}

const sum = (amounts: readonly string[]) => amounts.reduce((total, raw) => total + BigInt(raw), 0n);
const getFee = ({ fees }: TransactionPayQuote) => fees.sourceNetwork.max.raw;
const paysFeeInToken = ({ fees }: TransactionPayQuote) => fees.isSourceGasFeeToken === true;
