import type { PredictAnalyticsProperties } from '@nembra/predict-controller';
import { claim, deposit, withdraw } from '../money/flows';

type Flow = (options?: { analyticsProperties?: PredictAnalyticsProperties }) => Promise<unknown>;

/** Each opens the confirmation of its transaction. The button of a missing flow is hidden. */
export const MONEY_FLOWS: { deposit?: Flow; withdraw?: Flow; claim?: Flow } = { deposit, withdraw, claim };
