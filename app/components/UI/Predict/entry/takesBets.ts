import { PredictMarketStatus, type PredictOutcome } from '@nembra/predict-controller';

/** Whether a question still takes bets. */
export const takesBets = ({ status, acceptingOrders }: PredictOutcome) =>
  status === PredictMarketStatus.OPEN && acceptingOrders;
