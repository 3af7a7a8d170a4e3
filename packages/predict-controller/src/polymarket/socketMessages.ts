import { detail, FigureSchema, tryParseJson, usableEntries } from '@nembra/primitives';
import * as v from 'valibot';
import type { GameUpdate } from '../sports/GameCache';
import { log } from './platform';
import { RawIdSchema, ShortTextSchema } from './rawEvents';

const SharePriceSchema = v.pipe(
  v.union([v.number(), v.pipe(v.string(), v.nonEmpty(), v.transform(Number))]),
  v.number(),
  v.minValue(0),
  v.maxValue(1),
);

const LevelSchema = v.object({ price: v.string(), size: v.union([v.string(), v.number()]) });
export type BookLevel = v.InferOutput<typeof LevelSchema>;

export const MarketWebSocketEventSchema = v.object({
  event_type: v.string(),
  market: v.optional(v.string()),
  asset_id: v.optional(v.string()),
  timestamp: v.optional(v.string()),
  bids: v.optional(usableEntries(LevelSchema)),
  asks: v.optional(usableEntries(LevelSchema)),
  price_changes: v.optional(
    usableEntries(
      v.object({
        asset_id: v.string(),
        price: detail(SharePriceSchema),
        best_bid: detail(SharePriceSchema),
        best_ask: detail(SharePriceSchema),
      }),
    ),
  ),
});
export type MarketWebSocketEvent = v.InferOutput<typeof MarketWebSocketEventSchema>;

const GameMessageSchema = v.pipe(
  v.object({
    gameId: RawIdSchema,
    score: detail(ShortTextSchema),
    period: detail(ShortTextSchema),
    elapsed: detail(ShortTextSchema),
    live: detail(v.boolean()),
    ended: detail(v.boolean()),
    finished_timestamp: detail(v.string()),
    turn: detail(ShortTextSchema),
  }),
  v.transform(
    ({ finished_timestamp, ...update }): GameUpdate => ({ ...update, finishedTimestamp: finished_timestamp }),
  ),
);

const CryptoMessageSchema = v.object({
  topic: v.string(),
  payload: v.object({
    symbol: v.string(),
    timestamp: v.pipe(v.number(), v.gtValue(0)),
    value: v.pipe(FigureSchema, v.gtValue(0)),
  }),
});

export function parseSportsMessageData(data: unknown): GameUpdate | undefined {
  const message = v.safeParse(GameMessageSchema, readJson(data, 'sports'));
  return message.success ? message.output : undefined;
}

export function parseMarketMessageData(data: unknown): MarketWebSocketEvent | undefined {
  const value = readJson(data, 'market');
  if (value === undefined) return undefined;
  const event = v.safeParse(MarketWebSocketEventSchema, value);
  if (event.success) return event.output;
  log('WebSocketManager: Ignoring invalid market message', String(data).slice(0, 200));
  return undefined;
}

export function parseCryptoMessageData(data: unknown) {
  const message = v.safeParse(CryptoMessageSchema, readJson(data, 'RTDS'));
  return message.success ? { topic: message.output.topic, ...message.output.payload } : undefined;
}

function readJson(data: unknown, feed: string): unknown {
  if (typeof data !== 'string') {
    log(`WebSocketManager: Ignoring non-string ${feed} message`, typeof data);
    return undefined;
  }
  const text = data.trim();
  if (!text || text.toUpperCase() === 'PONG') return undefined;
  const value = tryParseJson(text);
  if (value === undefined) log(`WebSocketManager: Ignoring non-JSON ${feed} message`, text.slice(0, 200));
  return value;
}
