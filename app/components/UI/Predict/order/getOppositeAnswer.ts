import type { PredictOutcome, PredictOutcomeToken } from '@nembra/predict-controller';

const ANSWERS: readonly unknown[] = ['Yes', 'No'];

/** "No" for a bet on "Yes", and the reverse. Undefined for teams: the opposite of "Arsenal" is not "No". */
export function getOppositeAnswer(
  { tokens }: Pick<PredictOutcome, 'tokens'>,
  { id, title }: Pick<PredictOutcomeToken, 'id' | 'title'>,
): string | undefined {
  const other = tokens.find((token) => token.id !== id)?.title;
  return ANSWERS.includes(title) && ANSWERS.includes(other) ? other : undefined;
}
