import type { PredictOutcome, PredictOutcomeToken } from '@nembra/predict-controller';

/** A share of what has come true is worth a dollar. */
export const getWinner = ({ tokens }: PredictOutcome): PredictOutcomeToken | undefined =>
  tokens.find(({ price }) => price >= 0.999);
