import { type ActivityItem, type ActivityKind, PREDICTIONS_DOLLAR, toSmallestUnits } from '@nembra/activity-formatting';
import { PREDICT_BALANCE_CHAIN_ID, type PredictActivityRecord } from '@nembra/predict-controller';
import { toEvmCaipChainId } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { roundFunds } from '../parts/formatFunds';

const KINDS: Record<PredictActivityRecord['entry']['type'], ActivityKind> = {
  buy: 'predictionPlaced',
  sell: 'predictionCashedOut',
  claimWinnings: 'predictionClaimWinnings',
};

/** Converts an account's actions at the venue to activity items. */
export function mapPredictActivity(activities: readonly PredictActivityRecord[]): ActivityItem[] {
  const claimed = new Map<string, number>();
  for (const activity of activities) {
    const claim = getClaimHash(activity);
    if (claim) claimed.set(claim, (claimed.get(claim) ?? 0) + activity.entry.amount);
  }
  return activities.flatMap((activity): ActivityItem[] => {
    const { entry, id } = activity;
    const hash = getClaimHash(activity);
    // One transaction can claim from several markets, and is listed once with the total.
    const amount = hash ? claimed.get(hash) : entry.amount;
    if (hash) claimed.delete(hash);
    if (amount === undefined) return [];
    // In whole cents, like the details.
    const shown = entry.type === 'buy' ? new BigNumber(amount).decimalPlaces(2) : new BigNumber(roundFunds(amount));
    return [
      {
        type: KINDS[entry.type],
        chainId: toEvmCaipChainId(PREDICT_BALANCE_CHAIN_ID),
        status: 'success',
        timestamp: entry.timestamp * 1000,
        id: `predict-${id}`,
        // With the hash, the claim can be matched with the wallet's own record of it.
        ...(hash && { hash }),
        raw: { type: 'predictActivity', data: { ...activity, entry: { ...entry, amount } } },
        keywords: `${activity.title} ${activity.outcome ?? ''}`,
        data: {
          token: {
            direction: entry.type === 'buy' ? 'out' : 'in',
            ...toSmallestUnits({ amount: shown.toFixed(), unit: PREDICTIONS_DOLLAR }),
          },
        },
      },
    ];
  });
}

function getClaimHash({ entry, id }: PredictActivityRecord): string | undefined {
  return entry.type === 'claimWinnings' ? /^0x[\da-f]{64}/i.exec(id)?.[0].toLowerCase() : undefined;
}
