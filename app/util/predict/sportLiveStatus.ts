import { isSoccerLeague, type PredictGame } from '@nembra/predict-controller';
import { strings } from '~/locales/i18n';

/**
 * Periods in which play is interrupted. "End Q2" is missing: play goes on at once after it, unless it is half-time
 * ("HT").
 */
const BREAKING_PERIODS: readonly unknown[] = ['End Q1', 'End Q3', 'End Q4', 'HT', 'FT', 'VFT', 'PK'];
const FINAL_PERIODS: readonly unknown[] = ['FT', 'VFT'];
/** Written after the minute of a soccer game. */
const SPORT_ELAPSED_SUFFIX = '\u2019';

type GameState = Pick<PredictGame, 'league' | 'status' | 'period' | 'elapsed' | 'endTime'>;

export const isBreakingPeriod = (period: string | null | undefined) => BREAKING_PERIODS.includes(period);

export function getSportPeriodLabel(period: string | null | undefined): string {
  if (period === 'HT') return strings('predict.sports.halftime');
  return FINAL_PERIODS.includes(period) ? strings('predict.sports.final') : (period ?? '');
}

export const isGameEnded = ({ status, period, endTime }: Omit<GameState, 'league' | 'elapsed'>) =>
  status === 'ended' || FINAL_PERIODS.includes(period) || endTime !== undefined;

/** The current state of a game: "Halftime", "67’", "Q3 • 4:12". */
export function getSportLiveStatusText(game: GameState): string {
  const { league, period, elapsed } = game;
  if (isGameEnded(game)) return strings('predict.sports.final');
  if (isBreakingPeriod(period)) return getSportPeriodLabel(period);
  if (isSoccerLeague(league) && elapsed) return elapsed + SPORT_ELAPSED_SUFFIX;
  return [period, elapsed].filter(Boolean).join(' \u2022 ');
}
