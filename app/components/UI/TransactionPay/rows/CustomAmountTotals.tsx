import { BigNumber } from 'bignumber.js';
import { useSelector } from 'react-redux';
import { NATIVE_DECIMALS } from '~/constants/tokens';
import { strings } from '~/locales/i18n';
import {
  InfoRow,
  InfoValue,
  useFeeCalculations,
  useSelectedGasFeeToken,
  useTransactionMetadataOrThrow,
} from '~/screens/Confirmations';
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
  const feeToken = useSelectedGasFeeToken();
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
  // A relay's fee is not that of the network, and a sponsored one is not paid by the user.
  const tokenFeeWei =
    feeToken && (BigInt(feeToken.amount) * BigInt(feeToken.rateWei)) / 10n ** BigInt(feeToken.decimals);
  const feeWei = transaction.isGasFeeSponsored ? 0n : (tokenFeeWei ?? estimatedFeeWei);
  const ownFeeUsd = coinPrice ? calcTokenAmount(feeWei, NATIVE_DECIMALS).times(coinPrice) : undefined;
  const total = totals ? new BigNumber(totals.total.usd) : ownFeeUsd?.plus(text || 0);
  if (!total) return null;
  return (
    <InfoRow label={strings('pay.total')} testID={TransactionPayComponentIDs.TOTAL}>
      <InfoValue primary={formatUsd(total)} secondary={totals && (outlay ?? inToken(total))} />
    </InfoRow>
  );
}
