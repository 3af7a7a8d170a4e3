import type { PredictGame } from '../types/game';
import type { PredictMarketRecord } from '../types/market';
import { getGameStatus, readGameScore } from './gameParser';

/** An update of a live game from the venue. */
export type GameUpdate = {
  gameId: string;
  score?: string;
  period?: string;
  elapsed?: string;
  live?: boolean;
  ended?: boolean;
  finishedTimestamp?: string;
  turn?: string;
};

const MOST_GAMES = 500;

/** The latest update of each game from the sockets. Slower services must not overwrite it with older data. */
export class GameCache {
  static #instance: GameCache | undefined;
  readonly #updates = new Map<string, GameUpdate>();

  static getInstance(): GameCache {
    GameCache.#instance ??= new GameCache();
    return GameCache.#instance;
  }

  get(gameId: string): GameUpdate | undefined {
    return this.#updates.get(gameId);
  }

  update(update: GameUpdate): void {
    const known = this.#updates.get(update.gameId);
    const told = Object.fromEntries(Object.entries(update).filter(([, value]) => value !== undefined));
    // Moved to the end, so that the oldest entry is dropped first.
    this.#updates.delete(update.gameId);
    this.#updates.set(update.gameId, { ...known, ...told, gameId: update.gameId });
    if (this.#updates.size > MOST_GAMES) this.#updates.delete(this.#updates.keys().next().value!);
  }

  /** Call it after a gap in the updates, during which games may have changed. */
  clear(): void {
    this.#updates.clear();
  }

  overlayOnMarkets(markets: PredictMarketRecord[]): PredictMarketRecord[] {
    return markets.map((market) => this.overlayOnMarket(market));
  }

  overlayOnMarket(market: PredictMarketRecord): PredictMarketRecord {
    const update = market.game && this.#updates.get(market.game.id);
    return market.game && update ? { ...market, game: applyGameUpdate(market.game, update) } : market;
  }
}

export function applyGameUpdate(game: PredictGame, update: GameUpdate): PredictGame {
  // A game that has ended stays so, whatever late message arrives.
  if (game.status === 'ended' && !update.ended) return game;
  return {
    ...game,
    status: getGameStatus(update),
    // What a message leaves out has not changed.
    score: update.score === undefined ? game.score : readGameScore(update, game.league),
    period: update.period === undefined ? game.period : update.period || null,
    elapsed: update.elapsed === undefined ? game.elapsed : update.elapsed || null,
    endTime: update.finishedTimestamp ?? game.endTime,
    turn: update.turn ?? game.turn,
  };
}
