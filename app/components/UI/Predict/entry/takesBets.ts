import { PredictMarketStatus, type PredictOutcome } from '@nembra/predict-controller';

/** Whether bets on an outcome are still accepted. */
export const takesBets = ({ status, acceptingOrders }: PredictOutcome) =>
  status === PredictMarketStatus.OPEN && acceptingOrders;
