import type { PointsEstimate, PointsEstimateRequest } from '@nembra/rewards-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';

/** What the programme expects a trade to earn. Nothing when that cannot be told: no trade waits for it. */
export async function askForPoints(request: PointsEstimateRequest): Promise<PointsEstimate | undefined> {
  try {
    return await EngineHolder.context.RewardsController.estimatePoints(request);
  } catch (error) {
    AppLogger.log('Rewards: Points estimation failed', error instanceof Error ? error.message : `${error}`);
    return undefined;
  }
}
