/*
 * Reads what the venue and the chain know of an owner: wallets, positions, activity, profit,
 * balance and eligibility. Reads of an owner's data first turn the signing address into a trading
 * wallet through a cached account state, then ask the data API or the chain. Positions also pass
 * through the noted optimistic updates, so a filled order or a claim shows before the venue lists
 * it. Empty and missing wallets are remembered until a fresh account state of the owner is read.
 * An order needs its existing position looked up before it is sent, and its fill noted afterwards.
 */
import { isYoungerThan } from '@nembra/controller-host';
import { FigureSchema, type Hex, isObject, tryParseJson } from '@nembra/primitives';
import * as v from 'valibot';
import { PREDICT_ACTIVITY_PAGE_SIZE } from '../constants';
import type { PredictFeatureFlags } from '../flags';
import { TeamsCache } from '../sports/TeamsCache';
import type {
  OrderPreview,
  PredictAccountState,
  PredictActivityRecord,
  PredictPositionRecord,
  PredictUnrealizedPnL,
} from '../types/account';
import type { PredictMarketRecord } from '../types/market';
import type {
  GetActivityParams,
  GetPositionsParams,
  GetTradeTotalParams,
  PredictAccountProvider,
  PredictEligibilityAnswer,
} from '../types/provider';
import { addUpPositions, listTeamsOfPositions, parsePolymarketActivity, parsePolymarketPositions } from './accountData';
import { readAccountState } from './accountState';
import { getOrderBook } from './books';
import { getBalance, getRawBalance, isSmartContractAddress, toDollars } from './chain';
import { resolveDepositWalletAddress } from './depositWalletAddress';
import { fetchWithTimeout, requestJson } from './fetchWithTimeout';
import {
  createOrUpdateOptimisticPosition,
  OptimisticPositions,
  OptimisticUpdateType,
  type PositionFilter,
  type PositionNames,
} from './OptimisticPositions';
import { getPolymarketEndpoints, log, reportFailure } from './platform';
import { POLYMARKET_V2_PROTOCOL, type PolymarketProtocol } from './protocol';
import { readTradeTotal } from './readTradeTotal';
import { computeProxyAddress } from './safe';
import type { LateOrder, UnsettledOrders } from './unsettledOrders';
import { WebSocketManager } from './WebSocketManager';

/** Owners rarely change their kind of wallet. */
const ACCOUNT_STATE_LIFE_MS = 300_000;
const JSON_HEADERS = { 'Content-Type': 'application/json' };

export type PolymarketProviderOptions = {
  getFeatureFlags(): PredictFeatureFlags;
  /** Called when a trading wallet was deployed, or could not be. */
  onWalletCreation?(outcome: { status: 'succeeded' | 'failed'; failureReason?: string }): void;
  unsettledOrders: UnsettledOrders;
  onLateOrder?(order: LateOrder): void;
};

/** What the venue knows of an owner, who is always given by the signing address. Nothing here asks for a signature. */
export abstract class PolymarketAccounts implements PredictAccountProvider {
  protected readonly getFeatureFlags: () => PredictFeatureFlags;
  protected readonly onWalletCreation: PolymarketProviderOptions['onWalletCreation'];
  protected readonly unsettledOrders: UnsettledOrders;
  protected readonly onLateOrder: PolymarketProviderOptions['onLateOrder'];
  protected readonly protocol: PolymarketProtocol = POLYMARKET_V2_PROTOCOL;
  /**
   * Keyed by the owner's address in lower case. `readAt` is the time when the answer arrived, and
   * the five minutes count from there.
   */
  readonly #accountStateCache = new Map<string, { accountState: PredictAccountState; readAt: number }>();
  /**
   * Keyed by owner and not by wallet, because the positions of both wallets are shown as one list.
   */
  readonly #optimisticPositions = new OptimisticPositions();
  /**
   * Holds Safe addresses, whereas the next set holds owner addresses.
   */
  readonly #zeroLegacyBalanceSafes = new Set<string>();
  readonly #emptyDepositWallets = new Set<string>();
  /**
   * An entry of undefined means that the other wallet was looked for and is not deployed; no entry
   * means that nobody has looked yet.
   */
  readonly #otherWallets = new Map<string, Hex | undefined>();

  constructor({ getFeatureFlags, onWalletCreation, unsettledOrders, onLateOrder }: PolymarketProviderOptions) {
    this.getFeatureFlags = getFeatureFlags;
    this.onWalletCreation = onWalletCreation;
    this.unsettledOrders = unsettledOrders;
    this.onLateOrder = onLateOrder;
  }

  abstract getMarketDetails(params: { marketId: string }): Promise<PredictMarketRecord>;

  /** The owner's Safe wallet if it has ever traded, otherwise the deposit wallet. Rejects rather than guess. */
  async getAccountState({ ownerAddress }: { ownerAddress: Hex }): Promise<PredictAccountState> {
    const accountState = await readAccountState({ ownerAddress });
    const readAt = Date.now();
    this.#accountStateCache.set(ownerAddress.toLowerCase(), { accountState, readAt });
    // The kind of wallet may differ after this read, and then the other wallet is a different one
    // too.
    this.#otherWallets.delete(ownerAddress.toLowerCase());
    // An empty wallet may have been filled from another phone since, or its node may have been wrong.
    this.noteMoneyMoved({ ownerAddress });
    return accountState;
  }

  /**
   * Forgets the account state alone. The next getKnownAccountState reads it afresh, and that read
   * also clears what was remembered of the owner's other wallet and empty balances.
   */
  invalidateAccountState(ownerAddress: string): void {
    try {
      this.#accountStateCache.delete(ownerAddress.toLowerCase());
    } catch (error) {
      const reason = error instanceof Error ? error.message : 'Unknown error';
      log('PolymarketProvider: Failed to invalidate account state', { error: reason });
    }
  }

  /**
   * Applies to all owners at once, and also drops optimistic positions that the venue has not
   * confirmed yet.
   */
  forgetAccounts(): void {
    this.#accountStateCache.clear();
    this.#zeroLegacyBalanceSafes.clear();
    this.#emptyDepositWallets.clear();
    this.#otherWallets.clear();
    this.#optimisticPositions.forgetAll();
  }

  /**
   * Asks again only when there is no state younger than five minutes. A failed read stores
   * nothing, so the next call tries again.
   */
  async getKnownAccountState(ownerAddress: Hex): Promise<PredictAccountState> {
    return this.#getCachedAccountState(ownerAddress) ?? this.getAccountState({ ownerAddress });
  }

  #getCachedAccountState(ownerAddress: string): PredictAccountState | undefined {
    const key = ownerAddress.toLowerCase();
    const entry = this.#accountStateCache.get(key);
    if (entry && isYoungerThan(ACCOUNT_STATE_LIFE_MS, entry.readAt)) return entry.accountState;
    this.#accountStateCache.delete(key);
    return undefined;
  }

  /**
   * Adds up the positions of both wallets and lays the optimistic updates over the sum. If the
   * request for either wallet fails, the call rejects instead of returning half of the shares.
   */
  async getPositions({
    address,
    limit = 100,
    offset = 0,
    ...filter
  }: GetPositionsParams): Promise<PredictPositionRecord[]> {
    if (!address) throw new Error('Address is required');
    const { claimable, marketId, outcomeId } = filter;
    const query = { limit: String(limit), offset: String(offset), sortBy: 'CURRENT' };
    // With both filters given, the outcome wins and `eventId` is not sent. `claimable: false` is
    // sent as `redeemable=false`, since only undefined means no filter.
    const filters = {
      ...(claimable !== undefined && { redeemable: String(claimable) }),
      ...(outcomeId ? { market: outcomeId } : marketId && { eventId: marketId }),
    };
    const { address: user } = await this.getKnownAccountState(address);
    // All positions of the other wallet are on the first page.
    const other = offset === 0 ? await this.findOtherWallet(address) : undefined;
    const [positions, others] = await Promise.all([
      this.#fetchPositions({ ...query, ...filters, user }),
      other ? this.#fetchPositions({ ...query, ...filters, user: other }) : [],
    ]);
    // The updates are stored under the owner's address, so that one is passed and not the
    // wallet's. The filter goes along because optimistic positions have to obey it as well.
    return this.applyOptimisticPositionUpdates({ address, positions: addUpPositions(positions, others), ...filter });
  }

  /**
   * The owner's wallet of the other kind, if it is deployed. It can hold shares from before the Safe wallet was in use,
   * or that somebody has sent there.
   */
  protected async findOtherWallet(ownerAddress: Hex): Promise<Hex | undefined> {
    const key = ownerAddress.toLowerCase();
    if (this.#otherWallets.has(key)) return this.#otherWallets.get(key);
    // This has to come before the entry is set: on a cache miss it reads the account state, which
    // deletes the owner's entry.
    const { walletType } = await this.getKnownAccountState(ownerAddress);
    const address =
      walletType === 'safe' ? await resolveDepositWalletAddress({ ownerAddress }) : computeProxyAddress(ownerAddress);
    // A missing wallet is remembered as well, which saves the check on the chain next time. A
    // failed check throws before anything is stored.
    const other = (await isSmartContractAddress(address)) ? address : undefined;
    this.#otherWallets.set(key, other);
    return other;
  }

  async #fetchPositions(request: Record<string, string>): Promise<PredictPositionRecord[]> {
    const query = new URLSearchParams(request);
    const url = `${getPolymarketEndpoints().DATA_API_ENDPOINT}/positions?${query}`;
    // The body is taken as text, so that an answer which is not JSON can be quoted in the log and
    // in the error.
    const { ok, status, contentType, text } = await fetchWithTimeout(url, { headers: JSON_HEADERS });
    if (!ok) throw new Error('Failed to get positions');
    const answer = tryParseJson(text);
    if (answer === undefined) {
      // Cut to 200 characters first; then each run of white space, line breaks included, becomes
      // one space.
      const bodySnippet = text.slice(0, 200).replace(/\s+/g, ' ');
      log('PolymarketProvider: non-JSON positions response', { url, status, contentType, bodySnippet });
      throw new Error(`Polymarket positions returned non-JSON (status ${status}): ${bodySnippet}`);
    }
    if (!Array.isArray(answer)) throw new Error('Failed to get positions');
    return parsePolymarketPositions({ positions: answer, ...(await this.#findTeams(answer)) });
  }

  async #findTeams(positions: unknown) {
    // Without live sports leagues no teams are loaded, and the positions are parsed without a
    // lookup.
    if (this.getFeatureFlags().liveSportsLeagues.length === 0) return {};
    const teams = TeamsCache.getInstance();
    // Awaited before the lookup is handed out, because the lookup itself does not load anything in
    // this method.
    await teams.ensureTeamsLoadedBatch(listTeamsOfPositions(positions));
    return { teamLookup: (league: string, abbreviation: string) => teams.getTeam(league, abbreviation) };
  }

  getActivity(params: GetActivityParams): Promise<PredictActivityRecord[]> {
    return this.fetchActivity(params);
  }

  async fetchActivity({
    address,
    limit = PREDICT_ACTIVITY_PAGE_SIZE,
    offset = 0,
  }: GetActivityParams): Promise<PredictActivityRecord[]> {
    // Stands outside the try, so a missing address is not reported as a failed request.
    if (!address) throw new Error('Address is required');
    try {
      const user = (await this.getKnownAccountState(address)).address;
      const query = new URLSearchParams({
        user,
        excludeLostRedeems: 'true',
        limit: String(limit),
        offset: String(offset),
      });
      const url = `${getPolymarketEndpoints().DATA_API_ENDPOINT}/activity?${query}`;
      const answer = await requestJson(url, 'Failed to get activity', { headers: JSON_HEADERS });
      // Caught below like a failed request: logged, reported and thrown again.
      if (!Array.isArray(answer)) throw new Error('Invalid activity response');
      return parsePolymarketActivity(answer);
    } catch (error) {
      log('Error getting activity via Polymarket API:', error);
      reportFailure('fetchActivity', error);
      throw error;
    }
  }

  async getTradeTotal({ address, activity }: GetTradeTotalParams): Promise<number | undefined> {
    const { address: wallet, walletType } = await this.getKnownAccountState(address);
    // Nothing is collected from a deposit wallet.
    const feeCollector = walletType === 'safe' ? this.getFeatureFlags().feeCollection?.collector : undefined;
    // For a deposit wallet, or when no collector is configured, the `feeCollector` key is left out
    // entirely.
    return readTradeTotal({ wallet, activity, ...(feeCollector && { feeCollector }) });
  }

  /** Undefined for an account without open positions. */
  async getUnrealizedPnL({ address }: { address: Hex }): Promise<PredictUnrealizedPnL | undefined> {
    const query = new URLSearchParams({ user: (await this.getKnownAccountState(address)).address });
    const url = `${getPolymarketEndpoints().DATA_API_ENDPOINT}/upnl?${query}`;
    const answer = await requestJson(url, 'Failed to fetch unrealized P&L', { headers: JSON_HEADERS });
    if (!Array.isArray(answer)) throw new Error('No unrealized P&L data found');
    // The first entry is the one that counts. It has to fit ProfitSchema, otherwise parse throws.
    return answer.length > 0 ? v.parse(ProfitSchema, answer[0]) : undefined;
  }

  /** In dollars: all that the owner can trade with or withdraw. */
  async getBalance({ address }: { address: Hex }): Promise<number> {
    if (!address) throw new Error('address is required');
    const { tradingToken: tokenAddress } = this.protocol.collateral;
    const wallet = await this.getKnownAccountState(address);
    if (wallet.walletType === 'safe') {
      // Covers the trading token and USDC.e in the Safe wallet, and the trading token in the
      // deposit wallet. If one read fails, the call rejects rather than show too little.
      const [balance, legacy, newer] = await Promise.all([
        getBalance({ address: wallet.address, tokenAddress }),
        this.getLegacyUsdceBalance({ safeAddress: wallet.address }),
        this.getDepositWalletMoney(address),
      ]);
      // `balance` is in dollars already; the other two are raw bigint amounts, added before the
      // conversion.
      return balance + toDollars(legacy + newer.trading);
    }
    // The other way round: the deposit wallet is the one in use, and the Safe wallet may still
    // hold either token.
    const [own, ofSafe] = await Promise.all([
      getRawBalance({ address: wallet.address, tokenAddress }),
      this.getSafeMoney(address),
    ]);
    return toDollars(own + ofSafe.trading + ofSafe.legacy);
  }

  /**
   * What the deposit wallet holds. The owner of a Safe wallet has money there if the Safe wallet was not recognised for
   * a while, or was first used in another app.
   */
  protected async getDepositWalletMoney(ownerAddress: Hex): Promise<{ walletAddress?: Hex; trading: bigint }> {
    const key = ownerAddress.toLowerCase();
    // This answer has no `walletAddress`, so a caller can't count on one when `trading` is zero.
    if (this.#emptyDepositWallets.has(key)) return { trading: 0n };
    const walletAddress = await resolveDepositWalletAddress({ ownerAddress });
    const trading = await getRawBalance({
      address: walletAddress,
      tokenAddress: this.protocol.collateral.tradingToken,
    });
    // Only emptiness is remembered. Any other amount is read again each time, because trading
    // changes it.
    if (trading === 0n) this.#emptyDepositWallets.add(key);
    return { walletAddress, trading };
  }

  /** What the owner's Safe wallet holds, if it is deployed. */
  protected async getSafeMoney(owner: Hex): Promise<{ safeAddress: Hex; trading: bigint; legacy: bigint }> {
    const safeAddress = computeProxyAddress(owner);
    // The balances of a Safe wallet that is not deployed are not read. Its address is returned all
    // the same, since it follows from the owner's.
    if (!(await isSmartContractAddress(safeAddress))) return { safeAddress, trading: 0n, legacy: 0n };
    const [trading, legacy] = await Promise.all([
      getRawBalance({ address: safeAddress, tokenAddress: this.protocol.collateral.tradingToken }),
      this.getLegacyUsdceBalance({ safeAddress }),
    ]);
    return { safeAddress, trading, legacy };
  }

  /** A wallet without USDC.e is not asked again until money moves there. */
  protected async getLegacyUsdceBalance({ safeAddress }: { safeAddress: Hex }): Promise<bigint> {
    const key = safeAddress.toLowerCase();
    if (this.#zeroLegacyBalanceSafes.has(key)) return 0n;
    const { legacyUsdceToken: tokenAddress } = this.protocol.collateral;
    const balance = await getRawBalance({ address: safeAddress, tokenAddress });
    // A balance above zero is not remembered, so the next call reads it again.
    if (balance === 0n) this.#zeroLegacyBalanceSafes.add(key);
    return balance;
  }

  /** Call it after a claim, a deposit or a withdrawal is confirmed. */
  noteMoneyMoved({ ownerAddress }: { ownerAddress: Hex }): void {
    // The first set is keyed by the Safe wallet, so its address has to be computed from the
    // owner's; the second is keyed by the owner.
    this.#zeroLegacyBalanceSafes.delete(computeProxyAddress(ownerAddress).toLowerCase());
    this.#emptyDepositWallets.delete(ownerAddress.toLowerCase());
  }

  /**
   * The position that the order changes. Read it before the order is sent: afterwards it may already include the new
   * shares.
   */
  protected async findPositionOfOrder({ address, preview }: { address: Hex; preview: OrderPreview }) {
    const { marketId, outcomeId, outcomeTokenId } = preview;
    // The list already includes earlier optimistic updates, so quick orders build on each other:
    // with 10 shares listed, a purchase of 5 gives 15, and a second one gives 20. A failed read
    // counts as no position, so that it does not stop the order.
    const positions = await this.getPositions({ address, outcomeId, limit: 5 }).catch(() => []);
    const existing = positions.find((position) => position.outcomeTokenId === outcomeTokenId && !position.claimable);
    // An existing position brings its own texts. Only a new one needs the market, and if that
    // can't be read the names stay undefined.
    const names = existing
      ? undefined
      : await this.getMarketDetails({ marketId }).then(
          (market) => namePosition(market, preview),
          () => undefined,
        );
    return { existing, names };
  }

  /** Shows an order as filled until the venue lists the changed position. */
  protected noteFilledOrder({
    address,
    ...order
  }: { address: Hex } & Parameters<typeof createOrUpdateOptimisticPosition>[0]): void {
    // Replaces an earlier update of the same token, which is why the existing position has to be
    // the one shown before this order.
    this.#optimisticPositions.note(address, createOrUpdateOptimisticPosition(order));
  }

  /**
   * Works from the limits in the preview, the most that is spent and the least that is received,
   * and not from the amounts of an actual fill.
   */
  async createOptimisticPositionFromPreview({ address, preview }: { address: Hex; preview: OrderPreview }) {
    const found = await this.findPositionOfOrder({ address, preview });
    const { maxAmountSpent: spentAmount, minAmountReceived: receivedAmount } = preview;
    this.noteFilledOrder({ address, preview, spentAmount, receivedAmount, ...found });
  }

  /**
   * Hides the position from later lists, whatever the venue says. It comes back when the update
   * expires or is cleared, if the venue still lists it then.
   */
  removeOptimisticPosition({
    address,
    positionId,
    outcomeTokenId,
    marketId,
  }: {
    address: string;
    positionId: string;
    outcomeTokenId: string;
    marketId: string;
  }): void {
    const type = OptimisticUpdateType.REMOVE;
    this.#optimisticPositions.note(address, { type, positionId, outcomeTokenId, marketId, expectedSize: 0 });
    log('PolymarketProvider: Marked position for optimistic removal', { positionId, outcomeTokenId });
  }

  /**
   * Ends the update of one token early, so the next list shows what the venue reports.
   */
  clearOptimisticPosition(address: string, outcomeTokenId: string): void {
    this.#optimisticPositions.clear(address, outcomeTokenId);
  }

  /**
   * Lets a caller lay the updates over a list that it already has. `address` is the owner's, as in
   * getPositions.
   */
  applyOptimisticPositionUpdates(
    request: PositionFilter & { address: string; positions: PredictPositionRecord[] },
  ): PredictPositionRecord[] {
    return this.#optimisticPositions.apply(request);
  }

  /** Never rejects. `isUnknown` is set when the venue did not answer; the user counts as not eligible then. */
  async isEligible(): Promise<PredictEligibilityAnswer> {
    try {
      const { text } = await fetchWithTimeout(getPolymarketEndpoints().GEOBLOCK_API_ENDPOINT);
      const answer: unknown = JSON.parse(text);
      // An answer without `blocked` says nothing about the user, so it counts as unknown and not
      // as a refusal.
      if (!isObject(answer) || !('blocked' in answer)) return { isEligible: false, isUnknown: true };
      const { blocked, country } = answer;
      // Only the boolean false makes the user eligible; a text such as "false" does not. The
      // country is passed on only if it is text.
      return { isEligible: blocked === false, ...(typeof country === 'string' && { country }) };
    } catch (error) {
      const reason = error instanceof Error ? error.message : `Error checking geoblock status: ${error}`;
      const timestamp = new Date().toISOString();
      log('PolymarketProvider: Error checking geoblock status', { error: reason, timestamp });
      reportFailure('isEligible', error, { operation: 'geoblock_check' });
      return { isEligible: false, isUnknown: true };
    }
  }

  subscribeToOrderbook(tokenId: string, callback: Parameters<WebSocketManager['subscribeToOrderbook']>[1]): () => void {
    const manager = WebSocketManager.getInstance();
    // Subscribed before the book is requested, so updates that arrive during the request are not
    // missed.
    const end = manager.subscribeToOrderbook(tokenId, callback);
    // Not awaited: the caller gets the end function at once. If the request fails, this is logged
    // and the subscription goes on without the snapshot.
    getOrderBook({ tokenId }).then(
      (book) => manager.seedOrderbookSnapshot(tokenId, book),
      (err) => log('PolymarketProvider: orderbook bootstrap failed', { err, tokenId }),
    );
    return end;
  }
}

/**
 * Declared after the class, which works because it is read only when getUnrealizedPnL runs.
 */
const ProfitSchema = v.object({
  user: v.optional(v.string(), ''),
  cashUpnl: FigureSchema,
  percentUpnl: FigureSchema,
});

/**
 * For an outcome with the tokens Yes and No and a preview of the No token, `title` is the
 * outcome's title, `outcome` is No and `outcomeIndex` is 1.
 */
function namePosition(market: PredictMarketRecord, preview: OrderPreview): PositionNames | undefined {
  const outcome = market.outcomes.find(({ tokens }) => tokens.some(({ id }) => id === preview.outcomeTokenId));
  // Without a matching outcome the index is -1, which finds no token, and the function returns
  // undefined.
  const outcomeIndex = outcome?.tokens.findIndex(({ id }) => id === preview.outcomeTokenId) ?? -1;
  const token = outcome?.tokens[outcomeIndex];
  if (!outcome || !token) return undefined;
  return {
    title: outcome.title,
    outcome: token.title,
    outcomeIndex,
    icon: outcome.image || market.image,
    endDate: market.endDate ?? '',
  };
}
