import {
  getLeagueTeamOrder,
  isDrawCapableMarket,
  type PredictGame,
  type PredictOutcome,
  type PredictPick,
  type PredictSportTeam,
  resolvePredictSportCardButtons,
} from '@nembra/predict-controller';
import { strings } from '~/locales/i18n';

export type SportButtonItem = PredictPick & {
  /** The token's id. */
  key: string;
  label: string;
  teamColor?: string;
  variant: 'home' | 'draw' | 'away';
};

/** Short enough for three buttons in a row. */
export const getTeamButtonLabel = ({ abbreviation, name }: PredictSportTeam) => (abbreviation || name).toUpperCase();

/** The buttons of a game: the teams in the order of their league, with the draw in the middle. */
export function buildButtonItems({ outcomes, game }: { outcomes: PredictOutcome[]; game: PredictGame }) {
  const picks = resolvePredictSportCardButtons({ outcomes, game, showDraw: isDrawCapableMarket(game, outcomes) });
  const toItem = (variant: SportButtonItem['variant'], team?: PredictSportTeam): SportButtonItem | undefined => {
    const pick = picks[variant];
    if (!pick) return undefined;
    const label = team ? getTeamButtonLabel(team) : strings('predict.sports.draw');
    return { ...pick, key: pick.token.id, label, variant, ...(team?.color && { teamColor: team.color }) };
  };
  const [home, draw, away] = [toItem('home', game.homeTeam), toItem('draw'), toItem('away', game.awayTeam)];
  const isHomeFirst = getLeagueTeamOrder(game.league) === 'home-away';
  return (isHomeFirst ? [home, draw, away] : [away, draw, home]).filter((item) => item !== undefined);
}
