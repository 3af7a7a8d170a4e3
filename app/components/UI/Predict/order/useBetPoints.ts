import { PREDICT_BALANCE_CHAIN_ID } from '@nembra/predict-controller';
import { toEvmCaipChainId } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { askForPoints } from '~/core/Rewards';
import { useAsyncResult } from '~/hooks/useAsyncResult';
import { selectActiveRewardsAccount } from '~/selectors/rewards';
import { usePredictAddress } from '../queries/selectedAccount';

/** The points that a bet is expected to earn, based on the wallet's own part of the fees. */
export function useBetPoints(rewardsFeeAmountUsd: number): number | undefined {
  const isMember = Boolean(useSelector(selectActiveRewardsAccount)?.subscriptionId);
  const address = usePredictAddress();
  const { value } = useAsyncResult(async () => {
    if (!isMember || !address || !(rewardsFeeAmountUsd > 0)) return undefined;
    return askForPoints({
      activityType: 'PREDICT',
      account: `${toEvmCaipChainId(PREDICT_BALANCE_CHAIN_ID)}:${address}`,
      activityContext: { predictContext: { usdFeeValue: `${rewardsFeeAmountUsd}` } },
    });
  }, [isMember, address, rewardsFeeAmountUsd]);
  return value?.pointsEstimate;
}
