import type { PointsEstimate, PointsEstimateRequest } from '@nembra/rewards-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';

/** Returns the points that the programme expects a trade to earn. Undefined if that fails: no trade waits for it. */
export async function askForPoints(request: PointsEstimateRequest): Promise<PointsEstimate | undefined> {
  try {
    return await EngineHolder.context.RewardsController.estimatePoints(request);
  } catch (error) {
    AppLogger.log('Rewards: Points estimation failed', error instanceof Error ? error.message : `${error}`);
    return undefined;
  }
}
