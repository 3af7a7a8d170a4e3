import { correctedNow } from '@nembra/controller-host';
import type { Hex } from '@nembra/primitives';
import type { InfoClient, UserNonFundingLedgerUpdatesResponse } from '@nktkas/hyperliquid';
import { PERPS_TRANSACTIONS_HISTORY_CONSTANTS } from '../constants/perpsConfig';
import type {
  PerpsAccountReadParams,
  PerpsAccountSelection,
  PerpsFillsParams,
  PerpsOrdersParams,
  PerpsReadOptions,
  PerpsTimeRange,
  PerpsUserHistoryParams,
} from '../types/provider';
import type {
  PerpsAccountState,
  PerpsFundingRecord,
  PerpsHistoricalPortfolio,
  PerpsOrder,
  PerpsOrderFill,
  PerpsPosition,
  PerpsUserHistoryItem,
} from '../types/records';
import { ensureError } from '../utils/errors';
import { aggregateAccountStates } from './accountBalances';
import { hyperLiquidModeFoldsSpot } from './accountModes';
import {
  adaptAccountStateFromSDK,
  adaptHyperLiquidLedgerUpdateToUserHistoryItem,
  adaptPositionFromSDK,
} from './adapters';
import type { HyperLiquidClientService } from './HyperLiquidClientService';
import { type HyperLiquidMarkets, ofDex } from './HyperLiquidMarkets';
import type { HyperLiquidSubscriptionService } from './HyperLiquidSubscriptionService';
import type { HyperLiquidWalletService } from './HyperLiquidWalletService';
import {
  adaptFillFromSDK,
  adaptOpenOrdersFromSDK,
  adaptPastOrderFromSDK,
  mergeTPSLIntoPositions,
} from './orderRecords';
import type { Reports } from './reports';

const DAY_MS = 86_400_000;

type Dex = string | null;
type DexAnswers<Data> = { results: { dex: Dex; data: Data }[]; failedDexs: { dex: Dex; error: Error }[] };

type Options = {
  clients: HyperLiquidClientService;
  wallet: HyperLiquidWalletService;
  markets: HyperLiquidMarkets;
  feeds: HyperLiquidSubscriptionService;
  reports: Reports;
  getInfo(options?: { useHttp?: boolean }): Promise<InfoClient>;
  createStandaloneInfo(): InfoClient;
};

/** Reads a user's positions, orders, balance and history. */
export class HyperLiquidAccounts {
  readonly #options: Options;

  constructor(options: Options) {
    this.#options = options;
  }

  async getPositions(params: PerpsAccountReadParams = {}): Promise<PerpsPosition[]> {
    const answers = await this.queryPositions(params);
    return readWhole(answers, params).flatMap(({ data }) => data);
  }

  /** The positions by DEX, and the DEXs that did not answer. */
  async queryPositions(params: PerpsAccountReadParams = {}): Promise<DexAnswers<PerpsPosition[]>> {
    return this.#queryUserDataAcrossDexs(params, (info, user, dex) => this.queryDexPositions({ info, user, dex }));
  }

  /** Includes take profit and stop loss orders: without them a position would look unprotected. */
  async queryDexPositions({ info, user, dex }: { info: InfoClient; user: Hex; dex: Dex }): Promise<PerpsPosition[]> {
    const ask = { user, ...ofDex(dex) };
    const [state, orders] = await Promise.all([info.clearinghouseState(ask), info.frontendOpenOrders(ask)]);
    const positions = state.assetPositions.filter(({ position }) => Number(position.szi) !== 0);
    return mergeTPSLIntoPositions(positions.map(adaptPositionFromSDK), orders);
  }

  /** The balances of all DEXs with USDC collateral, plus the spot balance of a unified account. */
  async getAccountState(params: PerpsAccountReadParams = {}): Promise<PerpsAccountState> {
    const { markets } = this.#options;
    const { info, user } = await this.#openRead(params);
    const [answers, mode, spotState] = await Promise.all([
      this.#queryUserDataAcrossDexs(params, async (_info, _user, dex) => {
        if (!(await markets.isUsdcCollateralDex(dex))) return undefined;
        return adaptAccountStateFromSDK(await info.clearinghouseState({ user, ...ofDex(dex) }));
      }),
      info.userAbstraction({ user }),
      info.spotClearinghouseState({ user }),
    ]);
    this.#options.feeds.noteAbstractionMode(user, mode);
    const states = new Map(
      readWhole(answers, params).flatMap(({ dex, data }) => (data ? [[dex ?? '', data] as const] : [])),
    );
    return aggregateAccountStates({ states, spotState, foldsSpot: hyperLiquidModeFoldsSpot(mode) });
  }

  async getOpenOrders(params: PerpsAccountReadParams = {}): Promise<PerpsOrder[]> {
    const answers = await this.#queryUserDataAcrossDexs(params, (info, user, dex) =>
      info.frontendOpenOrders({ user, ...ofDex(dex) }),
    );
    return readWhole(answers, params).flatMap(({ data }) => adaptOpenOrdersFromSDK(data));
  }

  /** Newest first. */
  async getOrders(
    { accountId, startTime, endTime, offset = 0, limit }: PerpsOrdersParams = {},
    { forceRefresh }: PerpsReadOptions = {},
  ): Promise<PerpsOrder[]> {
    const { clients, wallet } = this.#options;
    await this.#options.getInfo();
    const user = await wallet.getUserAddressWithDefault(accountId);
    const all = await clients.fetchHistoricalOrders(user, { forceRefresh });
    const orders = all.map(adaptPastOrderFromSDK).filter(isWithin({ startTime, endTime }));
    return orders.sort(byTime).slice(offset, limit === undefined ? undefined : offset + limit);
  }

  /** Newest first. */
  async getOrderFills(params: PerpsFillsParams = {}): Promise<PerpsOrderFill[]> {
    const { accountId, aggregateByTime, startTime, endTime } = params;
    const info = await this.#options.getInfo();
    const user = await this.#options.wallet.getUserAddressWithDefault(accountId);
    const fills =
      startTime === undefined
        ? await info.userFills({ user, aggregateByTime })
        : await info.userFillsByTime({ user, aggregateByTime, startTime, endTime });
    return filterFills(
      fills.map((fill) => adaptFillFromSDK(fill, user)),
      params,
    );
  }

  async getOrFetchFills(params: PerpsFillsParams = {}): Promise<PerpsOrderFill[]> {
    const user = await this.#options.wallet.getUserAddressWithDefault(params.accountId);
    const cached = this.#options.feeds.getFillsCacheIfInitialized(user);
    if (cached) {
      this.#options.reports.log('Using WebSocket cached fills', { count: cached.length, params });
      return filterFills(cached, params);
    }
    this.#options.reports.log('Fills cache miss for getOrFetchFills, falling back to REST', { params });
    return this.getOrderFills(params);
  }

  /** Newest first; one month by default, or with a limit up to one year. */
  async getFunding({
    accountId,
    startTime,
    endTime = correctedNow(),
    offset = 0,
    limit,
  }: PerpsOrdersParams = {}): Promise<PerpsFundingRecord[]> {
    const { DEFAULT_FUNDING_HISTORY_DAYS, FUNDING_HISTORY_PAGE_WINDOW_DAYS } = PERPS_TRANSACTIONS_HISTORY_CONSTANTS;
    const info = await this.#options.getInfo({ useHttp: true });
    const user = await this.#options.wallet.getUserAddressWithDefault(accountId);
    const windowMs = FUNDING_HISTORY_PAGE_WINDOW_DAYS * DAY_MS;
    // All payments of a year can exceed the exchange's rate limit, and it would refuse orders for a minute.
    const first = startTime ?? endTime - (limit === undefined ? windowMs : DEFAULT_FUNDING_HISTORY_DAYS * DAY_MS);
    const windows: { startTime: number; endTime: number }[] = [];
    for (let end = endTime; end >= first; end -= windowMs + 1) {
      windows.push({ startTime: Math.max(first, end - windowMs), endTime: end });
    }
    const fetchWindow = (window: (typeof windows)[number]) => fetchFunding({ info, user, ...window });
    if (limit === undefined) return (await Promise.all(windows.map(fetchWindow))).flat().sort(byTime).slice(offset);
    const records: PerpsFundingRecord[] = [];
    for (const window of windows) {
      if (records.length >= offset + limit) break;
      records.push(...(await fetchWindow(window)).sort(byTime));
    }
    return records.slice(offset, offset + limit);
  }

  /** Unchanged ledger entries of the exchange. An empty list on failure. */
  async getUserNonFundingLedgerUpdates(
    params: PerpsAccountSelection & PerpsTimeRange = {},
  ): Promise<UserNonFundingLedgerUpdatesResponse> {
    try {
      return (await this.#readLedger(params)).updates;
    } catch (error) {
      this.#options.reports.error(error, 'getUserNonFundingLedgerUpdates', { params });
      return [];
    }
  }

  /** Deposits and withdrawals. An empty list on failure. */
  async getUserHistory(params: PerpsUserHistoryParams = {}): Promise<PerpsUserHistoryItem[]> {
    try {
      const { updates, user } = await this.#readLedger(params);
      return adaptHyperLiquidLedgerUpdateToUserHistoryItem(updates, user, params);
    } catch (error) {
      if (params.mustBeComplete) throw error;
      this.#options.reports.error(error, 'getUserHistory', { params });
      return [];
    }
  }

  async #readLedger({ accountId, startTime = 0, endTime }: PerpsAccountSelection & PerpsTimeRange) {
    const info = await this.#options.getInfo();
    const user = await this.#options.wallet.getUserAddressWithDefault(accountId);
    return { user, updates: await info.userNonFundingLedgerUpdates({ user, startTime, endTime }) };
  }

  /** The account's value a day ago. */
  async getHistoricalPortfolio({ accountId }: PerpsAccountSelection = {}): Promise<PerpsHistoricalPortfolio> {
    const { reports, wallet } = this.#options;
    try {
      const info = await this.#options.getInfo();
      const user = await wallet.getUserAddressWithDefault(accountId);
      // The answer's second period is the week.
      const [day, week] = await info.portfolio({ user });
      const history = week?.[1].accountValueHistory ?? [];
      const target = correctedNow() - DAY_MS;
      const older = history.filter(([time]) => time < target);
      const point = older.reduce<(typeof history)[number] | undefined>(
        (best, one) => (!best || one[0] > best[0] ? one : best),
        undefined,
      );
      const [timestamp, accountValue1dAgo] = point ?? [0, history.at(-1)?.[1]];
      const accountValue = day?.[1].accountValueHistory.at(-1)?.[1];
      return { accountValue1dAgo: accountValue1dAgo || '0', timestamp, accountValue };
    } catch (error) {
      reports.log('Error getting historical portfolio:', { error: ensureError(error).message });
      return { accountValue1dAgo: '0', timestamp: 0 };
    }
  }

  async #openRead({ standalone, userAddress, accountId }: PerpsAccountReadParams): Promise<{
    info: InfoClient;
    user: Hex;
  }> {
    if (standalone && userAddress) {
      return { info: this.#options.createStandaloneInfo(), user: userAddress.toLowerCase() as Hex };
    }
    const user = await this.#options.wallet.getUserAddressWithDefault(accountId);
    return { info: await this.#options.getInfo(), user };
  }

  /** Asks every DEX at once. A failed DEX does not affect the others. */
  async #queryUserDataAcrossDexs<Data>(
    params: PerpsAccountReadParams,
    query: (info: InfoClient, user: Hex, dex: Dex) => Promise<Data>,
  ): Promise<DexAnswers<Data>> {
    const { markets } = this.#options;
    const { info, user } = await this.#openRead(params);
    const isStandalone = params.standalone && params.userAddress;
    const dexs = isStandalone ? await markets.getStandaloneValidatedDexs() : await markets.getValidatedDexs();
    const answers: DexAnswers<Data> = { results: [], failedDexs: [] };
    const settled = await Promise.allSettled(dexs.map((dex) => query(info, user, dex)));
    settled.forEach((result, index) => {
      const dex = dexs[index] ?? null;
      if (result.status === 'fulfilled') answers.results.push({ dex, data: result.value });
      else answers.failedDexs.push({ dex, error: ensureError(result.reason, 'queryUserDataAcrossDexs') });
    });
    if (!markets.knowsAllDexs) {
      answers.failedDexs.push({ dex: 'HIP-3', error: new Error('The list of DEXs is not known') });
    }
    return answers;
  }
}

/** Throws without the main DEX, since the answer would show no money and no positions. */
function readWhole<Data>(
  { results, failedDexs }: DexAnswers<Data>,
  { mustBeComplete }: PerpsAccountReadParams,
): DexAnswers<Data>['results'] {
  const failed = failedDexs.find(({ dex }) => dex === null || mustBeComplete);
  if (failed) throw failed.error;
  return results;
}

/** An answer holds at most 500 payments, so a full one is requested again in two halves. */
async function fetchFunding({
  info,
  user,
  startTime,
  endTime,
}: {
  info: InfoClient;
  user: Hex;
  startTime: number;
  endTime: number;
}): Promise<PerpsFundingRecord[]> {
  const { FUNDING_HISTORY_API_LIMIT, MIN_SPLIT_WINDOW_MS } = PERPS_TRANSACTIONS_HISTORY_CONSTANTS;
  const rows = await info.userFunding({ user, startTime, endTime });
  if (rows.length >= FUNDING_HISTORY_API_LIMIT && endTime - startTime > MIN_SPLIT_WINDOW_MS) {
    const middle = Math.floor((startTime + endTime) / 2);
    const halves = await Promise.all([
      fetchFunding({ info, user, startTime, endTime: middle }),
      fetchFunding({ info, user, startTime: middle + 1, endTime }),
    ]);
    return halves.flat();
  }
  return rows.map(({ time, delta }) => ({
    symbol: delta.coin,
    amountUsd: delta.usdc,
    rate: delta.fundingRate,
    timestamp: time,
  }));
}

const byTime = (one: { timestamp: number }, other: { timestamp: number }): number => other.timestamp - one.timestamp;

const isWithin =
  ({ startTime = 0, endTime = Number.POSITIVE_INFINITY }: PerpsTimeRange) =>
  ({ timestamp }: { timestamp: number }): boolean =>
    timestamp >= startTime && timestamp <= endTime;

function filterFills(fills: readonly PerpsOrderFill[], params: PerpsFillsParams): PerpsOrderFill[] {
  return fills.filter(isWithin(params)).sort(byTime).slice(0, params.limit);
}
