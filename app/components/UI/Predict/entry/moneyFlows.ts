import type { PredictAnalyticsProperties } from '@nembra/predict-controller';
import { claim, deposit, withdraw } from '../money/flows';

type Flow = (options?: { analyticsProperties?: PredictAnalyticsProperties }) => Promise<unknown>;

/** Each leads to the confirmation of its transaction. A control whose flow is missing is not shown. */
export const MONEY_FLOWS: { deposit?: Flow; withdraw?: Flow; claim?: Flow } = { deposit, withdraw, claim };
