import type {
  NextVenueEvent,
  NextVenueGame,
  NextVenueMarket,
  NextVenueOutcome,
  NextVenueTeam,
} from '@nembra/predict-controller';
import { strings } from '~/locales/i18n';
import { formatGameStartTime } from '~/util/predict';
import { getAskPricePercent } from './format';

/** The two teams, in the order in which they are always shown. */
export const SIDES = ['away', 'home'] as const;
export type Side = (typeof SIDES)[number];

export type StatusLine = { label: string; metadata?: string };
export type StatusVariant = 'featured' | 'inline';
export type Quote = { market: NextVenueMarket; outcome: NextVenueOutcome };
export type GameCardProjection = {
  teams: Record<Side, { team: NextVenueTeam; abbreviation: string; quote?: Quote }>;
  status: Record<StatusVariant, StatusLine>;
  awayProbabilityPercent?: number;
  hiddenMarketCount: number;
};
export type GamePresentation = {
  teams: Record<Side, { team: NextVenueTeam; abbreviation: string; score?: number }>;
  status: StatusLine;
  isLive: boolean;
};

/** The game of an event, if it has one. */
export const getEventGame = ({ sports }: NextVenueEvent): NextVenueGame | undefined => sports?.game;

function describeStatus({ status, startsAt, period, clock }: NextVenueGame): StatusLine {
  if (status === 'final') return { label: strings('predict.sports.final') };
  if (status === 'in_progress') {
    const metadata = [period, clock].filter(Boolean).join(' · ');
    return { label: strings('predict.sports.live'), ...(metadata && { metadata }) };
  }
  const { date, time } = formatGameStartTime(startsAt);
  return { label: time || date, ...(time && { metadata: date }) };
}

/** The data of a game's card. The first market is about the winner, and lists the away team first. */
export function createGameCardProjection({ markets }: NextVenueEvent, game: NextVenueGame): GameCardProjection {
  const [winner] = markets;
  const sideOf = (team: NextVenueTeam, index: number) => {
    const outcome = winner?.outcomes[index];
    const isOffered = winner?.status === 'open' && outcome?.askPrice !== undefined;
    return { team, abbreviation: team.abbreviation, ...(isOffered && { quote: { market: winner, outcome } }) };
  };
  const [away, home] = [sideOf(game.awayTeam, 0), sideOf(game.homeTeam, 1)];
  const [awayPercent, homePercent] = [away, home].map(({ quote }) => getAskPricePercent(quote?.outcome.askPrice));
  const status = describeStatus(game);
  // The prices of both teams add up to slightly more than a dollar.
  const sum = (awayPercent ?? 0) + (homePercent ?? 0);
  return {
    teams: { away, home },
    status: { featured: status, inline: status },
    ...(awayPercent && homePercent && { awayProbabilityPercent: (awayPercent / sum) * 100 }),
    hiddenMarketCount: Math.max(0, markets.length - 1),
  };
}

/** The game data in the header of an event's screen. */
export function createGamePresentation(game: NextVenueGame): GamePresentation {
  const { awayTeam, homeTeam, score } = game;
  return {
    teams: {
      away: { team: awayTeam, abbreviation: awayTeam.abbreviation, score: score?.away },
      home: { team: homeTeam, abbreviation: homeTeam.abbreviation, score: score?.home },
    },
    status: describeStatus(game),
    isLive: game.status === 'in_progress',
  };
}
