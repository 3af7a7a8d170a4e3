import { BigNumber } from 'bignumber.js';
import { useSelector } from 'react-redux';
import { NATIVE_DECIMALS } from '~/constants/tokens';
import { strings } from '~/locales/i18n';
import { InfoRow, InfoValue, useFeeCalculations, useTransactionMetadataOrThrow } from '~/screens/Confirmations';
import { selectUSDConversionRateByChainId } from '~/selectors/currencyRateController';
import type { RootState } from '~/store/types';
import { formatUsd } from '~/util/amounts';
import { calcTokenAmount } from '~/util/transactions';
import { useCustomAmount } from '../amount/CustomAmountContext';
import type { PaySummary } from '../amount/usePaySummary';
import { useTransactionPayToken } from '../state/payData';
import { useTransactionPayWithdraw } from '../state/payState';
import { TransactionPayComponentIDs } from '../testIds';

/** The total paid or, for a withdrawal, the amount that arrives. */
export function CustomAmountTotals({ summary }: { summary: PaySummary }) {
  const transaction = useTransactionMetadataOrThrow();
  const { text } = useCustomAmount();
  const { payToken } = useTransactionPayToken();
  const { isWithdraw } = useTransactionPayWithdraw();
  const { estimatedFeeWei } = useFeeCalculations(transaction);
  const coinPrice = useSelector((state: RootState) => selectUSDConversionRateByChainId(state, transaction.chainId));
  const { arrivingTokens, arrivingUsd, inToken, outlay, totals } = summary;
  if (isWithdraw) {
    return (
      <InfoRow label={strings('pay.arrives')} testID={TransactionPayComponentIDs.RECEIVED}>
        {arrivingTokens ? (
          <InfoValue primary={arrivingTokens} />
        ) : (
          <InfoValue primary={formatUsd(arrivingUsd)} secondary={payToken && strings('pay.in_token', payToken)} />
        )}
      </InfoRow>
    );
  }
  const ownFeeUsd = coinPrice ? calcTokenAmount(estimatedFeeWei, NATIVE_DECIMALS).times(coinPrice) : undefined;
  const total = totals ? new BigNumber(totals.total.usd) : ownFeeUsd?.plus(text || 0);
  if (!total) return null;
  return (
    <InfoRow label={strings('pay.total')} testID={TransactionPayComponentIDs.TOTAL}>
      <InfoValue primary={formatUsd(total)} secondary={totals && (outlay ?? inToken(total))} />
    </InfoRow>
  );
}
