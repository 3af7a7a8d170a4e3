import type { PredictOutcome, PredictOutcomeToken } from '@nembra/predict-controller';

/** A share of the winning side is worth a dollar. */
export const getWinner = ({ tokens }: PredictOutcome): PredictOutcomeToken | undefined =>
  tokens.find(({ price }) => price >= 0.999);
