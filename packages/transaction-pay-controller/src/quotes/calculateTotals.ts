import { BigNumber } from 'bignumber.js';
import type { TransactionPayFiatValue, TransactionPayQuote, TransactionPayTotals } from '../types';
import { sumAmounts } from './values';

/** What all quotes of a transaction come to. The total has the network's fee at its worst, so no more can leave. */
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
      // Its seller takes this on top of what the coin costs.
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
