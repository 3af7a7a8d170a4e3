/*
 * Tells how fast a transaction should go through, from its stored fee level and the network's
 * current estimates. The component fetches both, and describeSpeed turns them into a name and,
 * where possible, a waiting time.
 */
import { Text, TextColor, TextVariant } from '@nembra/design-system';
import type { FeeMarketEstimates } from '@nembra/gas-fee-controller';
import { GasFeeEstimateLevel, UserFeeLevel } from '@nembra/transaction-controller';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectTransactionMetadataById } from '~/selectors/transactionController';
import type { RootState } from '~/store/types';
import { toHumanEstimatedTimeRange, toHumanSeconds } from './time';
import { useGasFeeEstimates } from './useGasFeeEstimates';

/** For example "Normal, 15 - 45 sec". */
export function GasSpeed({ transactionId }: { transactionId: string }) {
  const transaction = useSelector((state: RootState) => selectTransactionMetadataById(state, transactionId));
  const { gasFeeEstimates } = useGasFeeEstimates(transaction?.networkClientId);
  // A transaction without a stored level gets no text at all.
  if (!transaction?.userFeeLevel) return null;
  const { name, time } = describeSpeed(transaction.userFeeLevel, gasFeeEstimates);
  return (
    <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
      {time ? strings('confirm.fee.speed_and_time', { name, time }) : name}
    </Text>
  );
}

export function describeSpeed(userFeeLevel: string, estimates?: FeeMarketEstimates): { name: string; time?: string } {
  // Narrows the stored string to a known level, which can then index the estimates.
  const level = Object.values(GasFeeEstimateLevel).find((candidate) => candidate === userFeeLevel);
  // Other values have no estimate to look up, so they get a name without a time. Whatever is not
  // the site's suggestion is called custom.
  if (!level) {
    return {
      name: strings(userFeeLevel === UserFeeLevel.DAPP_SUGGESTED ? 'confirm.fee.suggested' : 'confirm.fee.custom'),
    };
  }
  // Missing estimates leave both times undefined. If no range can be formed, a maximum wait alone
  // gives the "within" text, and without one the time is omitted.
  const { minWaitTimeEstimate, maxWaitTimeEstimate } = estimates?.[level] ?? {};
  return {
    name: strings(`confirm.fee.level.${level}`),
    time:
      toHumanEstimatedTimeRange(minWaitTimeEstimate, maxWaitTimeEstimate) ??
      (maxWaitTimeEstimate ? strings('confirm.fee.within', { time: toHumanSeconds(maxWaitTimeEstimate) }) : undefined),
  };
}
