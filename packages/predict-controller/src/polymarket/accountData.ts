import { detail, FigureSchema, isTimeMs, usableEntries } from '@nembra/primitives';
import * as v from 'valibot';
import { POLYMARKET_PROVIDER_ID } from '../constants';
import { isDrawCapableLeague, SUPPORTED_SPORTS_LEAGUES } from '../sports/leagues';
import {
  type PredictActivityEntry,
  type PredictActivityRecord,
  type PredictPositionRecord,
  PredictPositionStatus,
} from '../types/account';
import type { TeamLookup } from '../types/game';
import { requestJson } from './fetchWithTimeout';
import { getPolymarketEndpoints } from './platform';
import { RawIdSchema, TitleSchema, TokenIdSchema } from './rawEvents';

const SlugSchema = detail(v.pipe(v.string(), v.nonEmpty(), v.maxLength(300)));
const ConditionIdSchema = v.pipe(v.string(), v.regex(/^0x[\da-f]{64}$/i));
const AmountSchema = v.pipe(FigureSchema, v.minValue(0));
const IconSchema = v.optional(detail(v.pipe(v.string(), v.startsWith('http'))), '');

const PositionSchema = v.object({
  asset: TokenIdSchema,
  eventId: RawIdSchema,
  conditionId: ConditionIdSchema,
  outcome: TitleSchema,
  outcomeIndex: v.picklist([0, 1]),
  negativeRisk: v.optional(v.boolean(), false),
  size: AmountSchema,
  curPrice: v.pipe(AmountSchema, v.maxValue(1)),
  redeemable: v.boolean(),
  // A malformed profit must not hide the position.
  cashPnl: v.fallback(FigureSchema, 0),
  realizedPnl: v.fallback(FigureSchema, 0),
  percentPnl: v.fallback(FigureSchema, 0),
  currentValue: AmountSchema,
  initialValue: v.fallback(AmountSchema, 0),
  avgPrice: v.fallback(AmountSchema, 0),
  endDate: v.optional(detail(v.string())),
  title: TitleSchema,
  icon: IconSchema,
  slug: SlugSchema,
  eventSlug: SlugSchema,
});
export type RawPosition = v.InferOutput<typeof PositionSchema>;

const PositionsSchema = usableEntries(PositionSchema);

/** Fewer shares than this cannot be sold. */
export const DUST_SHARES = 0.01;

/** Too few shares to sell, unless they have won and can be claimed. */
const isDust = ({ size, redeemable, currentValue }: RawPosition) =>
  size < DUST_SHARES && !(redeemable && currentValue > 0);

/**
 * Rejects if it is no list; a malformed position is dropped alone, as are positions that can be neither sold nor
 * claimed.
 */
export async function parsePolymarketPositions({
  positions,
  teamLookup,
}: {
  positions: unknown;
  teamLookup?: TeamLookup;
}): Promise<PredictPositionRecord[]> {
  const held = v.parse(PositionsSchema, positions).filter((position) => !isDust(position));
  return held.map((position) => ({
    id: position.asset,
    providerId: POLYMARKET_PROVIDER_ID,
    marketId: position.eventId,
    outcomeId: position.conditionId,
    outcome: resolveNegRiskOutcomeLabel(position, teamLookup) ?? position.outcome,
    outcomeTokenId: position.asset,
    outcomeIndex: position.outcomeIndex,
    negRisk: position.negativeRisk,
    amount: position.size,
    price: position.curPrice,
    status: getPositionStatus({ ...position, claimable: position.redeemable }),
    realizedPnl: position.realizedPnl,
    percentPnl: position.percentPnl,
    currentValue: position.currentValue,
    cashPnl: position.cashPnl,
    initialValue: position.initialValue,
    avgPrice: position.avgPrice,
    endDate: position.endDate ?? '',
    title: position.title,
    icon: position.icon ?? '',
    size: position.size,
    claimable: position.redeemable,
  }));
}

/** Adds up equal shares that the owner holds in both wallets. */
export function addUpPositions(
  positions: readonly PredictPositionRecord[],
  others: readonly PredictPositionRecord[],
): PredictPositionRecord[] {
  const joined = new Map(positions.map((position) => [position.outcomeTokenId, position]));
  for (const other of others) {
    const known = joined.get(other.outcomeTokenId);
    joined.set(other.outcomeTokenId, known ? addUp(known, other) : other);
  }
  return [...joined.values()];
}

function addUp(one: PredictPositionRecord, other: PredictPositionRecord): PredictPositionRecord {
  const [size, initialValue] = [one.size + other.size, one.initialValue + other.initialValue];
  const cashPnl = one.cashPnl + other.cashPnl;
  const currentValue = one.currentValue + other.currentValue;
  return {
    ...one,
    size,
    amount: size,
    initialValue,
    cashPnl,
    currentValue,
    realizedPnl: one.realizedPnl + other.realizedPnl,
    avgPrice: size > 0 ? initialValue / size : 0,
    percentPnl: initialValue > 0 ? (cashPnl / initialValue) * 100 : 0,
    status: getPositionStatus({ claimable: one.claimable, cashPnl, currentValue }),
  };
}

export function getPositionStatus({
  claimable,
  cashPnl,
  currentValue,
}: Pick<PredictPositionRecord, 'claimable' | 'cashPnl' | 'currentValue'>): PredictPositionStatus {
  if (!claimable) return PredictPositionStatus.OPEN;
  if (cashPnl > 0) return PredictPositionStatus.WON;
  // A cancelled game pays something for each share, even if less than it cost.
  return cashPnl === 0 || currentValue > 0 ? PredictPositionStatus.REDEEMABLE : PredictPositionStatus.LOST;
}

type SideOfPosition = Pick<RawPosition, 'negativeRisk' | 'eventSlug' | 'outcomeIndex' | 'slug'>;

/** The team, or the draw, that "Yes" stands for in a game with three possible results. A bet against it stays "No". */
export function resolveNegRiskOutcomeLabel(position: SideOfPosition, teamLookup?: TeamLookup): string | undefined {
  const { league, side } = readSide(position) ?? {};
  if (!league || !side) return undefined;
  return side === 'draw' ? 'Draw' : (teamLookup?.(league, side)?.name ?? side.toUpperCase());
}

function readSide(position: SideOfPosition): { league: string; side: string } | undefined {
  const { negativeRisk, eventSlug, outcomeIndex, slug } = position;
  if (!negativeRisk || !eventSlug || outcomeIndex !== 0) return undefined;
  const league = SUPPORTED_SPORTS_LEAGUES.find((one) => isDrawCapableLeague(one) && eventSlug.startsWith(`${one}-`));
  const side = slug?.startsWith(`${eventSlug}-`) ? slug.slice(eventSlug.length + 1) : '';
  return league && side ? { league, side } : undefined;
}

/** The teams named in positions, by league. */
export function listTeamsOfPositions(positions: unknown): Map<string, string[]> {
  const teams = new Map<string, string[]>();
  for (const { league, side } of v.parse(PositionsSchema, positions).flatMap((position) => readSide(position) ?? [])) {
    if (side !== 'draw') teams.set(league, [...(teams.get(league) ?? []), side]);
  }
  return teams;
}

/** What an address holds of one event. */
export async function getMarketPositions({ marketId, address }: { marketId: string; address: string }) {
  const { DATA_API_ENDPOINT } = getPolymarketEndpoints();
  const url = `${DATA_API_ENDPOINT}/positions?eventId=${encodeURIComponent(marketId)}&user=${encodeURIComponent(address)}`;
  return parsePolymarketPositions({ positions: await requestJson(url, 'Failed to get market positions') });
}

/** In seconds. A time that is no date would make the whole list of activities fail. */
const TimeSchema = v.custom<number>((time) => typeof time === 'number' && time > 0 && isTimeMs(time * 1000));

const ActivitySchema = v.object({
  type: v.string(),
  side: detail(v.string()),
  timestamp: detail(TimeSchema),
  price: detail(AmountSchema),
  usdcSize: detail(AmountSchema),
  size: detail(v.pipe(FigureSchema, v.gtValue(0))),
  conditionId: detail(v.string()),
  outcomeIndex: detail(v.number()),
  asset: detail(v.string()),
  transactionHash: detail(v.string()),
  title: detail(TitleSchema),
  outcome: detail(TitleSchema),
  icon: IconSchema,
  slug: SlugSchema,
  eventSlug: SlugSchema,
  netPnlUsd: detail(FigureSchema),
  totalNetPnlUsd: detail(FigureSchema),
});
export type RawActivity = v.InferOutput<typeof ActivitySchema>;

export function parsePolymarketActivity(activities: unknown): PredictActivityRecord[] {
  if (!Array.isArray(activities)) return [];
  const seen = new Map<string, number>();
  return v.parse(usableEntries(ActivitySchema), activities).map((activity) => {
    const { icon, title = 'Market', outcome, slug, eventSlug, netPnlUsd, totalNetPnlUsd } = activity;
    const id = getPolymarketActivityId(activity);
    const count = seen.get(id) ?? 0;
    seen.set(id, count + 1);
    return {
      // One transaction can fill the same order twice at the same price.
      id: count === 0 ? id : `${id}-${count}`,
      providerId: POLYMARKET_PROVIDER_ID,
      entry: toEntry(activity),
      title,
      ...(outcome && { outcome }),
      icon: icon ?? '',
      ...(slug && { slug }),
      ...(eventSlug && { eventSlug }),
      ...(netPnlUsd !== undefined && { netPnlUsd }),
      ...(totalNetPnlUsd !== undefined && { totalNetPnlUsd }),
    };
  });
}

export const getPolymarketActivityId = (activity: RawActivity): string =>
  [
    activity.transactionHash,
    activity.type,
    activity.side,
    activity.asset || activity.conditionId,
    activity.timestamp,
    activity.size,
    activity.usdcSize,
  ].join('-');

function toEntry(activity: RawActivity): PredictActivityEntry {
  const { side, type, usdcSize: amount = 0, conditionId = '', outcomeIndex = 0, price = 0, size } = activity;
  const timestamp = activity.timestamp ?? Math.floor(Date.now() / 1000);
  if (type !== 'TRADE' || (side !== 'BUY' && side !== 'SELL')) return { type: 'claimWinnings', timestamp, amount };
  return {
    type: side === 'BUY' ? 'buy' : 'sell',
    timestamp,
    marketId: conditionId,
    outcomeId: conditionId,
    outcomeTokenId: outcomeIndex,
    amount,
    price,
    ...(size !== undefined && { size }),
  };
}
