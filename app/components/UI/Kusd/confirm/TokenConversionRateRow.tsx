/*
 * Divides the arriving amount by the total source amount of the quotes to give a rate per token,
 * and renders nothing until both a pay token and a positive spend are known.
 */
import { KeyValueRow } from '@nembra/design-system';
import { BigNumber } from 'bignumber.js';
import { usePaySummary, useTransactionPayQuotes, useTransactionPayToken } from '~/components/UI/TransactionPay';
import { KUSD_TOKEN } from '~/constants/kusd';
import { locale, strings } from '~/locales/i18n';
import { formatAmount } from '~/util/amounts';
import { KusdMaxConversionInfoTestIds as ids } from '../testIds';

/** The amount of kUSD received for one token, after all exchange fees. */
export function TokenConversionRateRow() {
  const { payToken } = useTransactionPayToken();
  const quotes = useTransactionPayQuotes() ?? [];
  const { arrivingUsd } = usePaySummary();
  const spent = quotes.reduce((sum, { sourceAmount }) => sum.plus(sourceAmount.human), new BigNumber(0));
  // Also keeps the division below from dividing by zero, as when no quotes have come in yet.
  if (!payToken || !spent.isGreaterThan(0)) return null;
  // With 99.5 arriving for 100 spent, the quotient is 0.995.
  const rate = `${formatAmount(locale, arrivingUsd.div(spent))} ${KUSD_TOKEN.symbol}`;
  return (
    <KeyValueRow
      keyLabel={strings('earn.kusd_conversion.rate')}
      value={strings('earn.kusd_conversion.rate_value', { symbol: payToken.symbol, rate })}
      testID={ids.RATE}
    />
  );
}
