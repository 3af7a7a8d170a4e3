/*
 * Compares the gas prices set on a transaction or batch with the current estimates and raises one
 * alert on the fee row if any is far above them. The alert is dropped when the fee is worth little
 * or is not paid in the usual way. A batch takes precedence over a single transaction throughout.
 */
import { isFarAboveEstimates } from '@nembra/transaction-controller';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectUSDConversionRateByChainId } from '~/selectors/currencyRateController';
import type { RootState } from '~/store/types';
import { toCoins } from '../../amounts/useNativeCurrency';
import { useIsGasSponsored } from '../../fees/gasless';
import { useFeeCalculations, useFeeCalculationsTransactionBatch } from '../../fees/useFeeCalculations';
import { useSelectedGasFeeToken } from '../../fees/useGasFeeToken';
import { useIsPaidByProvider } from '../../request/useIsPaidByProvider';
import {
  useTransactionBatchesMetadata,
  useTransactionMetadataRequest,
} from '../../request/useTransactionMetadataRequest';
import { type Alert, AlertKeys, RowAlertKey, Severity } from '../types';

/** Fees below this amount never cause an alert. */
const SMALL_CHANGE_USD = 1;

/** Warns when a typing error, a saved price or a site makes the fee far too high. */
export function useExcessiveFeeAlert(): Alert[] {
  const transaction = useTransactionMetadataRequest();
  const batch = useTransactionBatchesMetadata();
  const single = useFeeCalculations(transaction);
  const batched = useFeeCalculationsTransactionBatch(batch);
  // The default chain id only serves the selector when there is no request. The estimates are then
  // missing too, so no alert follows.
  const { chainId = '0x0', gasFeeEstimates } = batch ?? transaction ?? {};
  const dollarsPerCoin = useSelector((state: RootState) => selectUSDConversionRateByChainId(state, chainId));
  // The array calls all three hooks on every render. Joining them with `||` would skip some and
  // change the order of hooks.
  const isPaidOtherwise = [useIsGasSponsored(), useIsPaidByProvider(), useSelectedGasFeeToken()].some(Boolean);

  const fee = batch ? batched : single;
  // Calls in a batch carry their own prices, and one that is far too high is enough.
  const prices = batch?.callCosts ?? (transaction ? [transaction.txParams] : []);
  const isFarAbove = gasFeeEstimates && prices.some((price) => isFarAboveEstimates(price, gasFeeEstimates));
  // Without a price, the coin's value is not known, and the fee may be large.
  const isSmallChange = dollarsPerCoin && toCoins(fee.estimatedFeeWei).times(dollarsPerCoin).lt(SMALL_CHANGE_USD);
  // For example, a fee of 0.0002 coins at 3000 dollars per coin is 0.60 dollars, below the limit
  // of 1, so it is ignored however high its price.
  if (!isFarAbove || isSmallChange || isPaidOtherwise) return [];
  return [
    {
      key: AlertKeys.ExcessiveFee,
      field: RowAlertKey.EstimatedFee,
      severity: Severity.Danger,
      title: strings('alert_system.excessive_fee.title'),
      message: strings('alert_system.excessive_fee.message', { fee: fee.estimatedFeeFiat ?? fee.estimatedFeeNative }),
    },
  ];
}
