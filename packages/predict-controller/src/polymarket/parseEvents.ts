import { POLYMARKET_PROVIDER_ID } from '../constants';
import { buildGameData, getEventLeague } from '../sports/gameParser';
import { isMoneylineMarketType, isSpreadOutcomeType, sortGameMarkets } from '../sports/marketTypes';
import { findTeam, getTokenImage } from '../sports/teamNames';
import type { PredictGame, TeamLookup } from '../types/game';
import {
  type PredictMarketRecord,
  PredictMarketStatus,
  type PredictOutcome,
  type PredictOutcomeToken,
} from '../types/market';
import type { RawEvent, RawMarket } from './rawEvents';

export type ParseEventsOptions = {
  category: string;
  /** "price" for lists; by default the order is that of the event. */
  sortMarketsBy?: string;
  /** Absent while sports are shown like any other event. */
  teamLookup?: TeamLookup;
  /** Events of other leagues are not treated as games. */
  liveSportsLeagues?: readonly string[];
  extendedSportsMarketsLeagues?: readonly string[];
  enabledSportsMarketTypes?: readonly string[];
};

/** Converts the venue's events to markets. Callers have to drop those that have nothing to show. */
export function parsePolymarketEvents(events: readonly RawEvent[], options: ParseEventsOptions): PredictMarketRecord[] {
  return events.map((event) => parseEvent(event, options));
}

function parseEvent(event: RawEvent, options: ParseEventsOptions): PredictMarketRecord {
  const { teamLookup, extendedSportsMarketsLeagues = [], enabledSportsMarketTypes = [] } = options;
  const league = getEventLeague(event, extendedSportsMarketsLeagues);
  const isLive = league !== null && (options.liveSportsLeagues?.includes(league) ?? true);
  const game = isLive && teamLookup ? buildGameData(event, league, teamLookup) : null;
  const isExtended = league !== null && extendedSportsMarketsLeagues.includes(league);
  const isShown = ({ active, closed, sportsMarketType }: RawMarket) => {
    // The venue has placeholder markets for names that are not known yet.
    if (active === false && !closed) return false;
    if (!game || !sportsMarketType) return true;
    if (!isExtended) return isMoneylineMarketType(sportsMarketType);
    return enabledSportsMarketTypes.length === 0 || enabledSportsMarketTypes.includes(sportsMarketType.toLowerCase());
  };
  const outcomes = sortMarkets({ event, sortBy: options.sortMarketsBy, isGameEvent: game !== null })
    .filter(isShown)
    .map((market) => parsePolymarketMarket(market, event, game));
  return {
    id: event.id,
    providerId: POLYMARKET_PROVIDER_ID,
    slug: event.slug,
    title: event.title,
    description: event.description ?? '',
    image: event.image ?? event.icon ?? '',
    status: event.closed ? PredictMarketStatus.CLOSED : PredictMarketStatus.OPEN,
    category: options.category,
    tags: event.tags,
    outcomes,
    series: event.series,
    volume: event.volume ?? outcomes.reduce((sum, { volume }) => sum + volume, 0),
    liquidity: event.liquidity ?? outcomes.reduce((sum, { liquidity }) => sum + liquidity, 0),
    startDate: event.startDate,
    startTime: event.startTime,
    endDate: event.endDate,
    targetPrice: event.eventMetadata?.priceToBeat,
    parentMarketId: event.parentEventId,
    ...(game && { game }),
  };
}

export function parsePolymarketMarket(market: RawMarket, event: RawEvent, game: PredictGame | null): PredictOutcome {
  return {
    id: market.conditionId,
    providerId: POLYMARKET_PROVIDER_ID,
    marketId: event.id,
    title: market.question,
    description: market.description ?? '',
    image: getSportsMarketTeamLogo(market, game) ?? market.icon ?? market.image ?? '',
    groupItemTitle: nameMarket(market, game),
    groupItemThreshold: market.groupItemThreshold,
    status: getPredictMarketStatus(market),
    active: market.active ?? false,
    acceptingOrders: market.acceptingOrders ?? false,
    volume: market.volumeNum ?? 0,
    liquidity: market.liquidity ?? 0,
    tokens: parsePolymarketMarketOutcomes(market, game),
    sportsMarketType: market.sportsMarketType,
    line: market.line,
    negRisk: market.negRisk ?? false,
    tickSize: String(market.orderPriceMinTickSize ?? '0.01'),
    resolvedBy: market.resolvedBy,
    resolutionStatus: market.umaResolutionStatus,
  };
}

export function sortMarkets({
  event,
  sortBy,
  isGameEvent,
}: {
  event: RawEvent;
  sortBy?: string;
  isGameEvent: boolean;
}): RawMarket[] {
  if (isGameEvent) return sortGameMarkets(event.markets);
  return sortMarketsByField(event.markets, sortBy ?? event.sortBy);
}

export function sortMarketsByField(markets: RawMarket[], key: string | undefined): RawMarket[] {
  if (!key) return markets;
  const firstPrice = ({ outcomePrices }: RawMarket) => Number(outcomePrices?.[0] ?? 0) || 0;
  const threshold = ({ groupItemThreshold = 0 }: RawMarket) => groupItemThreshold;
  return [...markets].sort((one, other) => {
    if (key === 'price') return firstPrice(other) - firstPrice(one);
    if (key === 'ascending') return threshold(one) - threshold(other);
    if (key === 'descending') return threshold(other) - threshold(one);
    return 0;
  });
}

function parsePolymarketMarketOutcomes(market: RawMarket, game: PredictGame | null): PredictOutcomeToken[] {
  const { clobTokenIds = [], outcomePrices = [], outcomes: titles = [], sportsMarketType } = market;
  const shortTitles = game ? formatOutcomeShortTitles(market, game) : [];
  const yesTitle = getNegRiskYesTokenTitle(market);
  const yesShortTitle =
    yesTitle && game ? (findTeam(game, yesTitle)?.abbreviation ?? yesTitle).toUpperCase() : undefined;
  return clobTokenIds.map((id, index) => {
    const isNamedYes = Boolean(yesTitle) && titles[index] === 'Yes';
    const title = isNamedYes ? yesTitle! : (titles[index] ?? '');
    const shortTitle = isNamedYes ? yesShortTitle : shortTitles[index];
    const image = getTokenImage({ sportsMarketType, tokenTitle: title, game });
    return {
      id,
      title,
      ...(shortTitle && { shortTitle }),
      ...(image && { image }),
      price: readSharePrice(outcomePrices[index]),
    };
  });
}

/** NaN for a missing or impossible price: nothing can be bought at it. */
function readSharePrice(text = ''): number {
  const price = Number.parseFloat(text);
  return price >= 0 && price <= 1 ? price : Number.NaN;
}

const TOTALS_SHORT_LABELS: Readonly<Record<string, string>> = { Over: 'O', Under: 'U' };

function formatOutcomeShortTitles(market: RawMarket, game: PredictGame): (string | undefined)[] {
  const { outcomes = [], sportsMarketType, line } = market;
  const isSpread = isSpreadOutcomeType(sportsMarketType);
  const distance = Math.abs(line ?? 0);
  return outcomes.map((name, index) => {
    const abbreviation = findTeam(game, name)?.abbreviation.toUpperCase();
    if (isSpread) {
      return abbreviation && distance ? `${abbreviation} ${index === 0 ? '-' : '+'}${distance}` : abbreviation;
    }
    const label = Object.hasOwn(TOTALS_SHORT_LABELS, name) ? TOTALS_SHORT_LABELS[name] : undefined;
    return label && line !== undefined ? `${label} ${line}` : abbreviation;
  });
}

/** In a game with one market for each result, "Yes" is shown as the name of that result. */
export function getNegRiskYesTokenTitle(market: RawMarket): string | undefined {
  return market.negRisk && isMoneylineMarketType(market.sportsMarketType)
    ? formatMarketGroupItemTitle(market)
    : undefined;
}

/** "Draw (Arsenal vs. Chelsea)" becomes "Draw". */
export function formatMarketGroupItemTitle({ groupItemTitle = '' }: RawMarket): string {
  return groupItemTitle.startsWith('Draw (') ? 'Draw' : groupItemTitle;
}

const RESULT_WITHOUT_TEAM = /^(draw|neither)\b/i;

/**
 * Only markets on the winner of a game can be named after a result. Others need their question: "Arsenal" can also lead
 * at half-time, or score first.
 */
function nameMarket(market: RawMarket, game: PredictGame | null): string {
  const name = formatMarketGroupItemTitle(market);
  if (!game || isMoneylineMarketType(market.sportsMarketType)) return name;
  return findTeam(game, name) || RESULT_WITHOUT_TEAM.test(name) ? market.question : name;
}

const getPredictMarketStatus = ({ closed }: RawMarket) =>
  closed ? PredictMarketStatus.CLOSED : PredictMarketStatus.OPEN;

const getSportsMarketTeamLogo = (market: RawMarket, game: PredictGame | null) =>
  market.sportsMarketType ? findTeam(game, market.groupItemTitle)?.logo : undefined;
