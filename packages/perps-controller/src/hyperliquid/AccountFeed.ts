/*
 * Merges one user's positions, orders, balance and capped markets from several DEXs into four
 * topics. Opening it subscribes to the user-wide channels and the main DEX, and discovery then
 * adds further DEXs with two channels apiece. A message from a DEX overwrites that DEX's stored
 * data and triggers publish, which recomputes the merged lists from the store. A result whose hash
 * equals the last one sent is dropped. After close nothing is published, and a closed feed cannot
 * be used again.
 */
import type { Hex } from '@nembra/primitives';
import type {
  ClearinghouseStateWsEvent,
  OpenOrdersWsEvent,
  SpotStateWsEvent,
  WebData3WsEvent,
} from '@nktkas/hyperliquid';
import type { Unsubscribe } from '../types/provider';
import type { PerpsAccountState, PerpsOrder, PerpsPosition } from '../types/records';
import { hashTriggerOrders } from '../utils/orderKinds';
import { aggregateAccountStates } from './accountBalances';
import { type HyperLiquidAbstractionMode, hyperLiquidModeFoldsSpot } from './accountModes';
import { adaptAccountStateFromSDK, adaptPositionFromSDK } from './adapters';
import { adaptOpenOrdersFromSDK, mergeTPSLIntoPositions, type RawOrder } from './orderRecords';
import type { OpenChannel, SharedChannels } from './SharedChannels';
import { Topic } from './Topic';

/** After this time, data is published even if a DEX has not answered. */
const PATIENCE_MS = 5_000;
/**
 * Wait before the DEXs are asked for again when the last answer failed or left a collateral
 * unknown.
 */
const REDISCOVERY_MS = 10_000;

/** A HIP-3 DEX in use, and whether its collateral is USDC: undefined until it answers. */
export type DiscoveredDex = { dex: string; isUsdc: boolean | undefined };

/**
 * The latest data of one DEX. A field stays undefined until its channel has answered, which
 * differs from an empty list: publish counts a DEX as answered only once state and orders are both
 * set.
 */
type DexData = {
  positions?: PerpsPosition[];
  state?: PerpsAccountState;
  orders?: RawOrder[];
  /** Whether its collateral is USDC and counts towards the account's balance. */
  isUsdc: boolean | undefined;
};

type Options = {
  user: Hex;
  channels: SharedChannels;
  /** Undefined while the DEXs cannot be read. Never rejects. */
  discoverDexs(): Promise<DiscoveredDex[] | undefined>;
  getMode(): HyperLiquidAbstractionMode | undefined;
  /** Undefined when the message does not contain the mode. */
  noteMode(mode: HyperLiquidAbstractionMode | undefined): void;
  report(error: unknown): void;
};

/** Merges all feeds of one user over all DEXs. Open while it has a listener. */
export class AccountFeed {
  readonly positions: Topic<[PerpsPosition[]]>;
  readonly orders: Topic<[PerpsOrder[]]>;
  readonly account: Topic<[PerpsAccountState | null]>;
  readonly oiCaps: Topic<[string[]]>;
  readonly #options: Options;
  readonly #dexs = new Map<string, DexData>();
  readonly #channels: Unsubscribe[] = [];
  /**
   * The hash last sent on each topic. A topic without an entry has sent nothing, so even an empty
   * first result goes out.
   */
  readonly #told = new Map<unknown, string>();
  #spotState: SpotStateWsEvent['spotState'] | undefined;
  #isWaiting = true;
  /**
   * Also a flag: while it is set, publish holds back incomplete data. Once #stopWaiting has
   * cleared it, a DEX added late no longer delays the others.
   */
  #patience: ReturnType<typeof setTimeout> | undefined;
  #rediscovery: ReturnType<typeof setTimeout> | undefined;
  #isClosed = false;

  constructor(options: Options) {
    this.#options = options;
    this.positions = new Topic(options.report);
    this.orders = new Topic(options.report);
    this.account = new Topic(options.report);
    this.oiCaps = new Topic(options.report);
  }

  get hasListeners(): boolean {
    return [this.positions, this.orders, this.account, this.oiCaps].some(({ size }) => size > 0);
  }

  open(): void {
    const { user, noteMode } = this.#options;
    this.#listen<WebData3WsEvent>(
      'webData3',
      (client, ...rest) => client.webData3({ user }, ...rest),
      ({ userState, perpDexStates }) => {
        noteMode(userState.abstraction);
        const capped = perpDexStates.flatMap(({ perpsAtOpenInterestCap = [] }) => perpsAtOpenInterestCap);
        this.#tell(this.oiCaps, capped, capped.join());
      },
    );
    this.#listen<SpotStateWsEvent>(
      'spotState',
      (client, ...rest) => client.spotState({ user }, ...rest),
      ({ spotState }) => {
        this.#spotState = spotState;
        this.publish();
      },
    );
    this.#openDex({ dex: '', isUsdc: true });
    this.#patience = setTimeout(() => this.#stopWaiting(), PATIENCE_MS);
    void this.#discoverDexs();
  }

  async #discoverDexs(): Promise<void> {
    const dexs = await this.#options.discoverDexs();
    // The feed may have been closed during the request. Channels opened now would never be left,
    // because close has already emptied the list.
    if (this.#isClosed) return;
    // Retries, or positions on the missing DEXs would stay hidden while the feed is open.
    const isWhole = dexs?.every(({ isUsdc }) => isUsdc !== undefined);
    if (!isWhole) this.#rediscovery = setTimeout(() => this.#discoverDexs(), REDISCOVERY_MS);
    for (const found of dexs ?? []) {
      const known = this.#dexs.get(found.dex);
      // A known DEX keeps its channels and data, so a retry does not subscribe twice. A DEX
      // missing from the new answer stays open.
      if (known) known.isUsdc = found.isUsdc;
      else this.#openDex(found);
    }
    // Set after a failed discovery too, so the main DEX can be shown before the time limit.
    this.#isWaiting = false;
    this.publish();
  }

  close(): void {
    this.#isClosed = true;
    clearTimeout(this.#patience);
    clearTimeout(this.#rediscovery);
    for (const leave of this.#channels.splice(0)) leave();
  }

  #stopWaiting(): void {
    this.#patience = undefined;
    this.#isWaiting = false;
    this.publish();
  }

  #openDex({ dex, isUsdc }: DiscoveredDex): void {
    const { user } = this.#options;
    const data: DexData = { isUsdc };
    this.#dexs.set(dex, data);
    const of = dex ? { user, dex } : { user };
    this.#listen<ClearinghouseStateWsEvent>(
      `clearinghouseState|${dex}`,
      (client, ...rest) => client.clearinghouseState(of, ...rest),
      ({ clearinghouseState }) => {
        // A size of zero is no position. The list is replaced as a whole, so a position missing
        // from the message disappears.
        data.positions = clearinghouseState.assetPositions
          .filter(({ position }) => Number(position.szi) !== 0)
          .map(adaptPositionFromSDK);
        data.state = adaptAccountStateFromSDK(clearinghouseState);
        this.publish();
      },
    );
    this.#listen<OpenOrdersWsEvent>(
      `openOrders|${dex}`,
      (client, ...rest) => client.openOrders(of, ...rest),
      ({ orders }) => {
        data.orders = orders;
        this.publish();
      },
    );
  }

  #listen<Event>(name: string, open: OpenChannel<Event>, listener: (event: Event) => void): void {
    const { channels, user } = this.#options;
    this.#channels.push(channels.listen(`${name}|${user}`, open, listener));
  }

  /** Publishes what has changed. Waits until all DEXs have answered, or until the time limit. */
  publish(): void {
    const main = this.#dexs.get('');
    const isComplete = !this.#isWaiting && [...this.#dexs.values()].every(({ state, orders }) => state && orders);
    // The main DEX is needed even after the time limit. Suppose it has answered and a second DEX
    // has sent its state but no orders: nothing goes out until the 5 seconds are over, then the
    // merged lists appear without those orders.
    if (!main?.state || !main.orders || (!isComplete && this.#patience !== undefined)) return;
    const all = [...this.#dexs.values()];
    const positions = all.flatMap(({ positions = [], orders = [] }) => mergeTPSLIntoPositions(positions, orders));
    this.#tell(this.positions, positions, hashPositions(positions));
    const orders = all.flatMap((data) => adaptOpenOrdersFromSDK(data.orders ?? []));
    this.#tell(this.orders, orders, JSON.stringify(orders));
    this.#publishAccount();
  }

  #publishAccount(): void {
    const mode = this.#options.getMode();
    const foldsSpot = hyperLiquidModeFoldsSpot(mode);
    // Without the mode and the spot balance, a unified account would show a balance of zero.
    if (mode === undefined || (foldsSpot && !this.#spotState)) return;
    // A DEX with other or still unknown collateral is left out of the balance, though its
    // positions and orders are published.
    const states = new Map(
      [...this.#dexs].flatMap(([dex, { state, isUsdc }]) => (state && isUsdc ? [[dex, state] as const] : [])),
    );
    const account = aggregateAccountStates({ states, spotState: this.#spotState, foldsSpot });
    this.#tell(this.account, account, JSON.stringify(account));
  }

  #tell<Value>(topic: Topic<[Value]>, value: Value, hash: string): void {
    if (this.#isClosed || this.#told.get(topic) === hash) return;
    // Stored before publishing, so a listener that triggers publish again does not receive the
    // same value in a loop.
    this.#told.set(topic, hash);
    topic.publish(value);
  }
}

/** Equal for two lists that look the same on screen. */
export function hashPositions(positions: readonly PerpsPosition[]): string {
  // A change in a field that is not listed below does not reach listeners until a listed one
  // changes too.
  if (positions.length === 0) return '0';
  return positions
    .map((position) =>
      [
        position.symbol,
        position.size,
        position.entryPrice,
        position.leverage.value,
        position.takeProfitPrice ?? '',
        position.stopLossPrice ?? '',
        position.takeProfitCount,
        position.stopLossCount,
        position.unrealizedPnl,
        position.returnOnEquity,
        position.liquidationPrice ?? '',
        position.marginUsed ?? '',
        hashTriggerOrders(position.takeProfitOrders),
        hashTriggerOrders(position.stopLossOrders),
      ].join(':'),
    )
    .join('|');
}
