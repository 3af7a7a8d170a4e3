import {
  isNativeToken,
  isNoOpQuote,
  type TransactionPayQuote,
  type TransactionPayTotals,
} from '@nembra/transaction-pay-controller';
import { BigNumber } from 'bignumber.js';
import { useSelector } from 'react-redux';
import { locale, strings } from '~/locales/i18n';
import { selectNetworkConfigurationByChainId, selectTickerByChainId } from '~/selectors/networkController';
import type { RootState } from '~/store/types';
import { formatAmount, formatAmountMaxPrecision, roundAmount } from '~/util/amounts';
import { isMatchingPayToken } from '~/util/pay';
import { describeDelay } from '../fiat/describeDelay';
import { useFiatPaymentChoice } from '../fiat/useFiatPaymentChoice';
import {
  useIsTransactionPayLoading,
  useTransactionPayQuotes,
  useTransactionPayRequiredTokens,
  useTransactionPaySourceAmounts,
  useTransactionPayToken,
  useTransactionPayTotals,
} from '../state/payData';
import { useTransactionPayWithdraw } from '../state/payState';
import { useCustomAmount } from './CustomAmountContext';
import type { PayTargetToken } from './createPayView';

const MINUTE_SECONDS = 60;

export type PaySummary = {
  /** Whether another service executes the payment, or would if one were available. */
  isExchanged: boolean;
  /** The quotes for the present amount have not arrived yet. */
  isPending: boolean;
  /** Only for a payment that another service executes. */
  totals?: TransactionPayTotals;
  /** What is sent, and what is received. */
  flow: string;
  /** A text such as "About 20 sec". */
  time?: string;
  /** The received amount, in dollars. */
  arrivingUsd: BigNumber;
  /** The received amount in tokens, if their price is not known. */
  arrivingTokens?: string;
  /** The share of the balance that is sent, from 0 to 1. */
  share?: number;
  /** Converts dollars to the paying token, as text. */
  inToken(usd: BigNumber.Value): string | undefined;
  /** What leaves in two coins, such as "50.07 USDC + 0.0004 ETH", if the paying token does not pay the network fee. */
  outlay?: string;
};

export function usePaySummary(): PaySummary {
  const { area, balanceUsd, text, token } = useCustomAmount();
  const { isWithdraw } = useTransactionPayWithdraw();
  const { payToken: chosen } = useTransactionPayToken();
  const payToken: PayTargetToken & Priced = chosen ?? token;
  const arrival = isWithdraw ? payToken : token;
  const network = useSelector(
    (state: RootState) => selectNetworkConfigurationByChainId(state, arrival.chainId)?.name ?? arrival.chainId,
  );
  const coin = useSelector((state: RootState) => selectTickerByChainId(state, payToken.chainId)) ?? '';
  const quotes = (useTransactionPayQuotes() ?? []).filter((quote) => !isNoOpQuote(quote));
  const isLoading = useIsTransactionPayLoading();
  const { selectedMethod: method, paysWithMoney } = useFiatPaymentChoice();
  const isExchanged = (useTransactionPaySourceAmounts() ?? []).length > 0 || paysWithMoney;
  const latestTotals = useTransactionPayTotals();
  const totals = quotes.length > 0 ? latestTotals : undefined;

  const amount = new BigNumber(text || 0);
  // Some services only confirm the requested amount, and return no value of their own.
  const target = new BigNumber(totals?.targetAmount.usd ?? 0);
  const arrivingUsd = target.isZero() ? amount : target;
  const price = isWithdraw || paysWithMoney ? undefined : getPrice(payToken, quotes);
  const write = (value: BigNumber, symbol: string) => `${formatToTheCent(value)} ${symbol}`;
  const writeExactly = (value: BigNumber, symbol: string) => `${formatAmountMaxPrecision(locale, value)} ${symbol}`;
  const inToken = (usd: BigNumber.Value) => price && write(new BigNumber(usd).div(price), payToken.symbol);

  // The maximum is sent down to the last unit, although the typed amount ends at the cent.
  const required = useTransactionPayRequiredTokens()?.find((needed) => isMatchingPayToken(needed, token));
  const exact = new BigNumber(required?.amountHuman ?? 0);
  // A token that is paid from the account has the same name as there.
  const isSameToken = isMatchingPayToken(payToken, token);
  const sent = writeExactly(exact.isZero() ? amount : exact, (isSameToken ? payToken : token).symbol);
  const quoted = sumOf(quotes.map(({ sourceAmount }) => sourceAmount.human));
  const spentUsd = totals ? sumOf(quotes.map(({ sourceAmount }) => sourceAmount.usd)) : amount;
  const spent = isWithdraw
    ? sent
    : quoted.isGreaterThan(0)
      ? writeExactly(dropWorthlessDigits(quoted), payToken.symbol)
      : inToken(spentUsd);
  const coinFee = isWithdraw || paysWithMoney ? new BigNumber(0) : sumOf(quotes.flatMap(getCoinFee));
  const deposited = area.isAmountFixed ? sent : write(BigNumber.min(amount, arrivingUsd), token.symbol);
  const arrives = isWithdraw ? payToken.symbol : deposited;
  const unpriced = quotes.flatMap(({ unpricedTarget }) => unpricedTarget ?? []);
  const duration = Math.max(0, ...quotes.map(({ estimatedDuration }) => estimatedDuration));
  const balance = Number(balanceUsd);
  return {
    isExchanged,
    isPending: isExchanged && isLoading && !totals,
    totals,
    flow: paysWithMoney
      ? strings('pay.money_arrives_as', { method: method?.name ?? '', received: arrives, network })
      : spent && !isSameToken
        ? strings('pay.arrives_as', { spent, received: arrives, network })
        : strings('pay.token_on_network', { symbol: sent, network }),
    time: paysWithMoney ? describeDelay(method) : duration > 0 ? describeSeconds(duration) : undefined,
    arrivingUsd,
    arrivingTokens: unpriced.length > 0 ? write(sumOf(unpriced), arrival.symbol) : undefined,
    share: balance > 0 ? Math.min(1, spentUsd.toNumber() / balance) : undefined,
    inToken,
    outlay: spent && coinFee.isGreaterThan(0) ? `${spent} + ${write(coinFee, coin)}` : undefined,
  };
}

/** The highest network fee, if it is paid in the chain's coin beside another token. */
function getCoinFee({ fees, request }: TransactionPayQuote): string[] {
  const isOneCoin = fees.isSourceGasFeeToken || isNativeToken(request.sourceChainId, request.sourceTokenAddress);
  return isOneCoin ? [] : [fees.sourceNetwork.max.human];
}

/** Writes a calculated amount at least to the cent: "100.12", not "100.1". */
export function formatToTheCent(amount: BigNumber): string {
  if (amount.isLessThan(1)) return formatAmount(locale, amount);
  const decimals = Math.max(2, roundAmount(amount).decimalPlaces() ?? 0);
  return formatAmountMaxPrecision(locale, amount.decimalPlaces(decimals));
}

/** A quote in ether can have 18 decimals, of which nobody reads the last ten. */
function dropWorthlessDigits(amount: BigNumber): BigNumber {
  const short = amount.decimalPlaces(8);
  return short.isZero() ? amount : short;
}

type Priced = { balanceHuman?: string; balanceUsd?: string };

/** The price of one token in dollars, from a quote if there is one, otherwise from the balance. */
function getPrice({ balanceHuman = '0', balanceUsd = '0' }: Priced, quotes: readonly TransactionPayQuote[]) {
  const spent = quotes.map(({ sourceAmount }) => sourceAmount);
  const ofQuotes = sumOf(spent.map(({ usd }) => usd)).div(sumOf(spent.map(({ human }) => human)));
  const price = ofQuotes.isFinite() ? ofQuotes : new BigNumber(balanceUsd).div(balanceHuman);
  return price.isFinite() && !price.isZero() ? price : undefined;
}

const sumOf = (amounts: readonly string[]) => amounts.reduce((sum, part) => sum.plus(part), new BigNumber(0));

function describeSeconds(seconds: number): string {
  return seconds < MINUTE_SECONDS
    ? strings('pay.seconds', { count: Math.ceil(seconds) })
    : strings('pay.minutes', { count: Math.ceil(seconds / MINUTE_SECONDS) });
}
