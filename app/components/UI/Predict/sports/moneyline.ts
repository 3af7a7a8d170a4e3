import {
  findTeam,
  isDrawToken,
  type PredictGame,
  type PredictOutcome,
  type PredictOutcomeToken,
  type PredictPick,
  type PredictSportTeam,
} from '@nembra/predict-controller';

const NEITHER = /^neither\b/i;

/** The middle one of three choices, such as a draw. */
const isNeutralOutcome = ({ groupItemTitle, title }: PredictOutcome) =>
  /^draw$/i.test(groupItemTitle || title) || isNeitherOutcome({ groupItemTitle, title });
const isNeitherOutcome = ({ groupItemTitle, title }: Pick<PredictOutcome, 'groupItemTitle' | 'title'>) =>
  NEITHER.test(groupItemTitle || title);
const isNeutralToken = (token: PredictOutcomeToken) => isDrawToken(token) || NEITHER.test(token.title);

const outcomeMatchesTeam = (game: PredictGame, { groupItemTitle }: PredictOutcome, team: PredictSportTeam) =>
  findTeam(game, groupItemTitle) === team;

/** Sorts as home, draw, away, unless the venue gives an order. */
export function sortMoneylineOutcomes(outcomes: readonly PredictOutcome[], game?: PredictGame): PredictOutcome[] {
  const hasThresholds = outcomes.some(({ groupItemThreshold }) => groupItemThreshold !== undefined);
  const threshold = ({ groupItemThreshold = 0 }: PredictOutcome) => groupItemThreshold;
  const ordered = hasThresholds ? [...outcomes].sort((one, other) => threshold(one) - threshold(other)) : [...outcomes];
  const neutral = ordered.find(isNeutralOutcome);
  const others = ordered.filter((outcome) => !isNeutralOutcome(outcome));
  const [first, ...rest] = others;
  if (!neutral || !first || rest.length === 0) return ordered;
  if (isNeitherOutcome(neutral)) return [first, neutral, ...rest];
  if (hasThresholds) return ordered;
  if (game) {
    const home = others.find((outcome) => outcomeMatchesTeam(game, outcome, game.homeTeam));
    const away = others.find((outcome) => outcome !== home && outcomeMatchesTeam(game, outcome, game.awayTeam));
    if (home && away) return [home, neutral, away];
  }
  const [one, ...more] = others.sort((a, b) => (a.groupItemTitle ?? '').localeCompare(b.groupItemTitle ?? ''));
  return [one!, neutral, ...more];
}

/** The label of a button. */
export const getTokenLabel = ({ shortTitle, title }: PredictOutcomeToken) => shortTitle || title;

/** With three tokens, the neutral one is in the middle. */
export function sortMoneylineTokensForDisplay(
  tokens: readonly PredictOutcomeToken[],
  game?: PredictGame,
): PredictOutcomeToken[] {
  const neutral = tokens.find(isNeutralToken);
  if (tokens.length !== 3 || !neutral) return [...tokens];
  const place = (token: PredictOutcomeToken) => (findTeam(game, getTokenLabel(token)) === game?.homeTeam ? 0 : 1);
  const [one, other] = tokens.filter((token) => token !== neutral).sort((a, b) => place(a) - place(b));
  return [one!, neutral, other!];
}

/** The token that each button of a winner card buys. */
export function getMoneylineButtonEntries(outcomes: readonly PredictOutcome[], game?: PredictGame): PredictPick[] {
  const kept = sortMoneylineOutcomes(outcomes, game).filter(({ tokens }) => tokens.length > 0);
  const [only] = kept;
  if (kept.length === 1 && only) {
    return sortMoneylineTokensForDisplay(only.tokens, game).map((token) => ({ outcome: only, token }));
  }
  return kept.map((outcome) => ({ outcome, token: outcome.tokens[0]! }));
}
