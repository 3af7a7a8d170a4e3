/*
 * Adds up the fees of a purchase and merges the seller's offer with the relay's quote into one
 * fiat quote. The helpers calculate with BigNumber, and the sums become decimal strings only in
 * the merged quote. The quote pipeline needs the relay total earlier, to raise the purchase amount
 * before anything is merged.
 */
import { BigNumber } from 'bignumber.js';
import { TransactionPayStrategy } from '../../constants';
import type { ExpectedMoney } from '../../payments/expectation';
import type { TransactionPayFiatValue, TransactionPayQuote, TransactionPayRampsQuote } from '../../types';
import type { RelayOriginal } from '../relay/quotes';

export type FiatQuote = {
  rampsQuote: TransactionPayRampsQuote;
  /** Absent if the required token itself is bought. */
  relayQuote?: RelayOriginal;
  /** The bought coin, and the account's balance of it before. */
  bought?: ExpectedMoney;
};

/**
 * A fee that the offer leaves out counts as zero.
 */
export const getRampsProviderFee = ({
  quote: { networkFee = 0, providerFee = 0 },
}: TransactionPayRampsQuote): BigNumber => new BigNumber(providerFee).plus(networkFee);

/** One percent of the typed amount plus one percent of the bought amount. */
export const getNembraFee = ({
  adjustedAmountFiat,
  amountFiat,
}: {
  /**
   * In the pipeline this is the typed amount raised by relay fees and price margin, without the
   * seller's fee. With 100 typed and 106 here, the result is 2.06.
   */
  adjustedAmountFiat: BigNumber.Value;
  amountFiat: BigNumber.Value;
}): BigNumber => new BigNumber(amountFiat).plus(adjustedAmountFiat).div(100);

/**
 * Counts the estimated source gas, not the maximum.
 */
export const getRelayTotalFeeUsd = (relayQuote: TransactionPayQuote): BigNumber =>
  getNonGasRelayFeeUsd(relayQuote).plus(relayQuote.fees.sourceNetwork.estimate.usd);

export const getNonGasRelayFeeUsd = ({ fees }: TransactionPayQuote): BigNumber =>
  new BigNumber(fees.provider.usd).plus(fees.targetNetwork.usd).plus(fees.nembra.usd);

/** Payments with money are shown in dollars throughout. */
const toValue = (usd: BigNumber): TransactionPayFiatValue => ({ fiat: usd.toFixed(), usd: usd.toFixed() });

export function combineQuotes({
  adjustedAmountFiat,
  amountFiat,
  fiatQuote,
  relayQuote,
}: {
  adjustedAmountFiat: BigNumber.Value;
  amountFiat: BigNumber.Value;
  fiatQuote: TransactionPayRampsQuote;
  relayQuote: TransactionPayQuote<RelayOriginal>;
}): TransactionPayQuote<FiatQuote> {
  const rampsFee = getRampsProviderFee(fiatQuote);
  // The spreads come first so that later entries win: the relay's provider and nembra fees are
  // replaced, its network fees stay. The seller's fee in providerFiat is already part of provider,
  // so adding the two would count it twice.
  return {
    ...relayQuote,
    strategy: TransactionPayStrategy.Fiat,
    fees: {
      ...relayQuote.fees,
      provider: toValue(rampsFee.plus(relayQuote.fees.provider.usd)),
      providerFiat: toValue(rampsFee),
      nembra: toValue(getNembraFee({ adjustedAmountFiat, amountFiat })),
    },
    original: { rampsQuote: fiatQuote, relayQuote: relayQuote.original },
  };
}
