import { isSoccerLeague, type PredictGame } from '@nembra/predict-controller';
import { strings } from '~/locales/i18n';

/** At these nobody plays. Teams go on at once after the second quarter's end where it is no half-time. */
const BREAKING_PERIODS: readonly unknown[] = ['End Q1', 'End Q3', 'End Q4', 'HT', 'FT', 'VFT', 'PK'];
const FINAL_PERIODS: readonly unknown[] = ['FT', 'VFT'];
/** Stands behind the minutes of a soccer game. */
const SPORT_ELAPSED_SUFFIX = '\u2019';

type GameState = Pick<PredictGame, 'league' | 'status' | 'period' | 'elapsed' | 'endTime'>;

export const isBreakingPeriod = (period: string | null | undefined) => BREAKING_PERIODS.includes(period);

export function getSportPeriodLabel(period: string | null | undefined): string {
  if (period === 'HT') return strings('predict.sports.halftime');
  return FINAL_PERIODS.includes(period) ? strings('predict.sports.final') : (period ?? '');
}

export const isGameEnded = ({ status, period, endTime }: Omit<GameState, 'league' | 'elapsed'>) =>
  status === 'ended' || FINAL_PERIODS.includes(period) || endTime !== undefined;

/** Where a game stands: "Halftime", "67’", "Q3 • 4:12". */
export function getSportLiveStatusText(game: GameState): string {
  const { league, period, elapsed } = game;
  if (isGameEnded(game)) return strings('predict.sports.final');
  if (isBreakingPeriod(period)) return getSportPeriodLabel(period);
  if (isSoccerLeague(league) && elapsed) return elapsed + SPORT_ELAPSED_SUFFIX;
  return [period, elapsed].filter(Boolean).join(' \u2022 ');
}
