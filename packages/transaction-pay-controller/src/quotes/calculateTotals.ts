import { BigNumber } from 'bignumber.js';
import type { TransactionPayFiatValue, TransactionPayQuote, TransactionPayTotals } from '../types';
import { sumAmounts } from './values';

/** The totals of all quotes of a transaction. They include the maximum network fee, so the user never pays more. */
export function calculateTotals(quotes: readonly TransactionPayQuote[]): TransactionPayTotals {
  const fees = quotes.map((quote) => quote.fees);
  const sourceNetwork = {
    estimate: sumAmounts(fees.map((fee) => fee.sourceNetwork.estimate)),
    max: sumAmounts(fees.map((fee) => fee.sourceNetwork.max)),
  };
  return {
    fees: {
      nembra: sumValues(fees.map((fee) => fee.nembra)),
      provider: sumValues(fees.map((fee) => fee.provider)),
      sourceNetwork,
      targetNetwork: sumValues(fees.map((fee) => fee.targetNetwork)),
    },
    targetAmount: sumValues(quotes.map((quote) => quote.targetAmount)),
    total: sumValues([
      ...quotes.map((quote) => quote.sourceAmount),
      // The seller charges this on top of the coin's price.
      ...fees.flatMap(({ providerFiat }) => providerFiat ?? []),
      sourceNetwork.max,
    ]),
  };
}

function sumValues(values: readonly TransactionPayFiatValue[]): TransactionPayFiatValue {
  const sum = (key: keyof TransactionPayFiatValue) =>
    values.reduce((total, value) => total.plus(value[key]), new BigNumber(0)).toFixed();
  return { fiat: sum('fiat'), usd: sum('usd') };
}
