/*
 * Finds the one quote for paying with money, either by buying the required token directly or by
 * buying a coin that a relay converts. The inputs come from the request and the controller's
 * state, and a missing piece ends in an empty list. The conversion path asks the relay, raises the
 * amount by its fees, asks again and merges the relay's quote with the seller's. Finally the quote
 * gets the account's balance of the bought coin, so that the purchase can be recognised when it
 * arrives. That balance must date from before the purchase, so a fitting earlier reading is
 * preferred.
 */
import { type Hex, isSameHex } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { TransactionType } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';
import { getDirectMoneyKusdEnabled } from '../../flags';
import type { ExpectedMoney } from '../../payments/expectation';
import { withBalance } from '../../payments/expectedMoney';
import type {
  PayStrategyQuotesRequest,
  TransactionPayControllerMessenger,
  TransactionPayQuote,
  TransactionPayQuoteRequest,
  TransactionPayRequiredToken,
} from '../../types';
import { computeRawFromFiatAmount, getTokenFiatRate, getTokenInfo } from '../../utils/tokens';
import { hasPayType } from '../../utils/transactions';
import { getRelayQuotes } from '../relay/quotes';
import { deriveFiatAssetForFiatPayment, type FiatAsset } from './constants';
import { getDirectKusdFiatQuote } from './directKusd';
import { combineQuotes, type FiatQuote, getRampsProviderFee, getRelayTotalFeeUsd } from './fees';
import { getRampsQuote } from './rampsQuote';

/**
 * A purchase takes minutes. The coin's price may fall by this factor meanwhile and the deposit is still covered; any
 * surplus arrives too.
 */
const PRICE_MARGIN = 1.01;

export const isMoneyAccountDepositTransaction = (transaction: TransactionMeta): boolean =>
  hasPayType(transaction, [TransactionType.moneyAccountDeposit]);

export async function getFiatQuotes(request: PayStrategyQuotesRequest): Promise<TransactionPayQuote<FiatQuote>[]> {
  const [quote] = await findFiatQuotes(request);
  if (!quote) return [];
  // On both paths, the source side of the quote is the coin that is bought.
  const { from: account, sourceChainId: chainId, sourceTokenAddress: token } = quote.request;
  // The order is not placed yet, so whatever arrives after this balance was bought.
  const money = { account, chainId, token, amount: quote.sourceAmount.raw };
  const bought = findEarlierBalance(money, request) ?? (await withBalance(money, request.messenger));
  return [{ ...quote, original: { ...quote.original, bought } }];
}

/**
 * The balance that was read before the user opened a provider's page. What they buy there may arrive while the page is
 * still open, and a balance read later would already include it.
 */
function findEarlierBalance(
  money: ExpectedMoney,
  { messenger, transaction }: PayStrategyQuotesRequest,
): ExpectedMoney | undefined {
  const { fiatPayment, quotes: [quote] = [] } =
    messenger.call('TransactionPayController:getState').transactionData[transaction.id] ?? {};
  // A stored quote may come from another strategy and lack this field, hence the partial type.
  const { bought } = (quote?.original ?? {}) as Partial<FiatQuote>;
  // An earlier reading is valid only for the same account, token and chain. The amount is left out
  // of the comparison, since it may change with each quote.
  const isSameBalance =
    isSameHex(bought?.account, money.account) &&
    isSameHex(bought?.token, money.token) &&
    bought?.chainId === money.chainId;
  // Without recorded checkouts the caller takes a fresh reading. The kept note is paired with the
  // new amount, because the new quote may need more or less of the coin.
  return fiatPayment?.checkouts && isSameBalance && bought?.note ? { ...money, note: bought.note } : undefined;
}

async function findFiatQuotes(request: PayStrategyQuotesRequest): Promise<TransactionPayQuote<FiatQuote>[]> {
  const { fiatPaymentMethod, from, messenger, transaction } = request;
  const transactionData = messenger.call('TransactionPayController:getState').transactionData[transaction.id];
  const amountFiat = transactionData?.fiatPayment.amountFiat;
  const [requiredToken, ...others] = transactionData?.tokens ?? [];
  // Exactly one required token is supported: with two, others holds one and there is no quote.
  if (!amountFiat || !fiatPaymentMethod || !requiredToken || others.length > 0) return [];
  // With the flag on, a money account deposit stays on this path. If the direct purchase finds
  // nothing, the conversion is not tried instead.
  if (getDirectMoneyKusdEnabled(messenger) && isMoneyAccountDepositTransaction(transaction)) {
    const quote = await getDirectKusdFiatQuote({
      amountFiat,
      fiatPaymentMethod,
      messenger,
      moneyAccountAddress: transaction.txParams.from,
      requiredToken,
      transactionId: transaction.id,
    });
    return quote ? [quote] : [];
  }
  const fiatAsset = deriveFiatAssetForFiatPayment(transaction);
  if (!fiatAsset) return [];
  const inputs = { amountFiat, fiatAsset, fiatPaymentMethod, rampsWalletAddress: from, requiredToken };
  return executeFiatQuotePipeline(inputs, request);
}

/**
 * The purchase has to cover the conversion into the required token, plus the seller's own fee. Both are known only from
 * quotes, so each is requested twice: first for the amount, then with the fees included.
 */
async function executeFiatQuotePipeline(
  {
    amountFiat,
    fiatAsset,
    fiatPaymentMethod,
    rampsWalletAddress,
    requiredToken,
  }: {
    amountFiat: string;
    fiatAsset: FiatAsset;
    fiatPaymentMethod: string;
    rampsWalletAddress: Hex;
    requiredToken: TransactionPayRequiredToken;
  },
  request: PayStrategyQuotesRequest,
): Promise<TransactionPayQuote<FiatQuote>[]> {
  const { messenger } = request;
  const askRelay = async (amount: BigNumber) => {
    const relayRequest = buildRelayRequestFromAmountFiat({
      amountFiat: amount.toFixed(),
      fiatAsset,
      messenger,
      requiredToken,
      walletAddress: rampsWalletAddress,
    });
    if (!relayRequest) return undefined;
    // The paid transaction runs on the target chain, after the money has arrived.
    const requests = [{ ...relayRequest, skipProcessTransactions: false }];
    // A single request goes out, so only the first quote is taken. The coin is not bought yet, so
    // the account cannot be expected to hold it.
    const [quote] = await getRelayQuotes({ ...request, requests, isUnfunded: true });
    return quote;
  };
  const askSeller = (amount: BigNumber) =>
    getRampsQuote({ amount, asset: fiatAsset, fiatPaymentMethod, messenger, walletAddress: rampsWalletAddress });

  const first = await askRelay(new BigNumber(amountFiat));
  if (!first) return [];
  // Rounding goes up to the next cent, so it cannot eat into the margin. With 100 typed and relay
  // fees of 3.456, 103.456 * 1.01 = 104.49056 becomes 104.50.
  const adjustedAmountFiat = new BigNumber(amountFiat).plus(getRelayTotalFeeUsd(first)).times(PRICE_MARGIN).dp(2, 0);
  // Neither answer depends on the other, so both are requested at once.
  const [relayQuote, firstOffer] = await Promise.all([askRelay(adjustedAmountFiat), askSeller(adjustedAmountFiat)]);
  if (!relayQuote || !firstOffer) return [];
  // The seller's fee goes on top: with 104.50 and a fee of 2, the seller is asked for 106.50,
  // while the relay quote stays at 104.50.
  const fiatQuote = await askSeller(adjustedAmountFiat.plus(getRampsProviderFee(firstOffer)));
  if (!fiatQuote) return [];
  return [combineQuotes({ adjustedAmountFiat, amountFiat, fiatQuote, relayQuote })];
}

export function buildRelayRequestFromAmountFiat({
  amountFiat,
  fiatAsset: { address, chainId },
  messenger,
  requiredToken,
  walletAddress,
}: {
  amountFiat: string;
  fiatAsset: FiatAsset;
  messenger: TransactionPayControllerMessenger;
  requiredToken: Pick<TransactionPayRequiredToken, 'address' | 'amountRaw' | 'chainId'>;
  walletAddress: Hex;
}): TransactionPayQuoteRequest | undefined {
  const rate = getTokenFiatRate(messenger, address, chainId);
  const info = getTokenInfo(messenger, address, chainId);
  const amount = rate && info && computeRawFromFiatAmount(amountFiat, info.decimals, rate.usdRate);
  // Without a price, token info or a resulting amount, the dollars cannot be expressed in raw
  // units, so there is no request.
  if (!amount) return undefined;
  // The balance is stated as the amount to be bought, because the wallet is funded only by the
  // purchase. The target minimum stays at the required amount, whatever fees and margin add to the
  // source.
  return {
    from: walletAddress,
    isPostQuote: true,
    sourceBalanceRaw: amount,
    sourceTokenAmount: amount,
    sourceChainId: chainId,
    sourceTokenAddress: address,
    targetAmountMinimum: requiredToken.amountRaw,
    targetChainId: requiredToken.chainId,
    targetTokenAddress: requiredToken.address,
  };
}
