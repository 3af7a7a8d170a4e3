/*
 * Builds the paths for lending data, fetches them through the base class and checks each answer
 * with a schema before returning it. A failed request or an answer that does not fit its schema
 * rejects, so callers never receive partly checked data.
 */
import { parse } from 'valibot';
import { BaseApiService } from './BaseApiService';
import type { HistoricMarketApys, LendingMarket, LendingPositionHistoryEntry, LendingPositionRecord } from './records';
import { MarketApysSchema, MarketsSchema, PositionHistorySchema, PositionsSchema } from './schemas';

type MarketReference = { chainId: number; protocol: string; marketId: string };

/** Loads the lending markets and the accounts' positions. Chain ids are decimal. */
export class LendingApiService extends BaseApiService {
  async getMarkets(chainId?: number): Promise<LendingMarket[]> {
    // Without a chain id, or with 0, the path covers all chains: 1 gives lending/1/markets,
    // undefined gives lending/markets.
    const path = chainId ? `lending/${chainId}/markets` : 'lending/markets';
    return parse(MarketsSchema, await this.fetchFromApi(path)).markets;
  }

  async getPositions(address: string, chainId?: number): Promise<LendingPositionRecord[]> {
    const path = chainId ? `lending/${chainId}/positions/${address}` : `lending/positions/${address}`;
    return parse(PositionsSchema, await this.fetchFromApi(path)).positions;
  }

  /**
   * Both the market's id and its address are part of the path, next to the account and the
   * position. The period defaults to 730 days, against 30 for the market's APYs below.
   */
  async getPositionHistory({
    address,
    chainId,
    protocol,
    marketId,
    marketAddress,
    positionId,
    days = 730,
  }: MarketReference & {
    address: string;
    marketAddress: string;
    positionId: string;
    days?: number;
  }): Promise<LendingPositionHistoryEntry[]> {
    const path = `lending/${chainId}/${protocol}/${address}/${marketId}/${marketAddress}/position/${positionId}/history`;
    return parse(PositionHistorySchema, await this.fetchFromApi(`${path}?days=${days}`)).positionHistory;
  }

  async getHistoricMarketApys({
    chainId,
    protocol,
    marketId,
    days = 30,
    order = 'DESC',
  }: MarketReference & { days?: number; order?: 'ASC' | 'DESC' }): Promise<HistoricMarketApys> {
    const path = `lending/${chainId}/${protocol}/markets/${marketId}/apys?days=${days}&order=${order}`;
    // Returns the whole checked answer, whereas the methods above unwrap one field.
    return parse(MarketApysSchema, await this.fetchFromApi(path));
  }
}
