/*
 * Simulates a perps exchange in memory. Market orders open a position at once, while limit orders
 * and triggers rest until `mockPushPrice` reaches them; the same method then runs the
 * liquidations. Closed and liquidated positions settle their margin and profit into the account.
 * Amounts are kept as decimal text, which `read` and `write` convert for each calculation. The
 * account, positions, orders and fills are replaced and not edited in place, and listeners are
 * told once a change is complete.
 */
import type {
  PerpsAccountState,
  PerpsMarketData,
  PerpsOrder,
  PerpsOrderFill,
  PerpsOrderResult,
  PerpsPosition,
  PerpsPriceUpdate,
  PerpsUserHistoryItem,
  PerpsWithdrawResult,
} from '@nembra/perps-controller';

const FUNDING_INTERVAL_HOURS = 8;
/**
 * Five minutes, which a withdrawal adds to the present time for its estimated arrival.
 */
const ARRIVAL_MS = 300_000;
/**
 * Used for a market order of any symbol that comes without a usable current price.
 */
const DEFAULT_ENTRY_PRICE = 50_000;
/** The share of its margin that a position can lose before it is liquidated. */
const LIQUIDATION_SHARE = 0.9;

/**
 * 'position' starts with an open BTC long, 'empty' with zero balances, and 'default' with the
 * account from `createAccount`.
 */
export type MockProfile = 'default' | 'position' | 'empty';

/**
 * `price` counts for limit orders and `currentPrice` for market orders, where it becomes the entry
 * price.
 */
export type MockOrderParams = {
  symbol: string;
  isBuy: boolean;
  size: string;
  orderType: 'market' | 'limit';
  price?: string;
  leverage?: number;
  currentPrice?: number;
};

type Listener<Value> = (value: Value) => void;
/**
 * The account fields that `#settle` rewrites together, so that leaving one out is a type error.
 */
type Settled = { spendableBalance: string; withdrawableBalance: string; marginUsed: string; totalBalance: string };

/** A simulated exchange for perps, kept in memory, with one account and simple rules. Tests control its state. */
export class PerpsE2EMockService {
  static #instance: PerpsE2EMockService | undefined;
  static #profile: MockProfile = 'default';

  mockAccount: PerpsAccountState = createAccount();
  mockPositions: PerpsPosition[] = [];
  /**
   * Holds open orders only. A canceled one moves to `mockOrdersHistory`.
   */
  mockOrders: PerpsOrder[] = [];
  mockOrdersHistory: PerpsOrder[] = [];
  mockOrderFills: PerpsOrderFill[] = [];
  mockUserHistory: PerpsUserHistoryItem[] = [];
  mockPricesMap: Record<string, PerpsPriceUpdate> = {};
  /**
   * Keeps the leverage of a resting limit order by its id, because `#fillLimitOrder` needs it
   * later to work out the margin.
   */
  readonly orderMeta = new Map<string, { leverage: number }>();
  orderIdCounter = 1;
  fillIdCounter = 1;
  /**
   * Subscribers add and remove themselves directly in these four arrays, so the arrays must stay
   * the same objects. `reset` leaves them alone, and listeners outlive it.
   */
  readonly positionCallbacks: Listener<PerpsPosition[]>[] = [];
  readonly accountCallbacks: Listener<PerpsAccountState>[] = [];
  readonly ordersCallbacks: Listener<PerpsOrder[]>[] = [];
  readonly priceCallbacks: Listener<Record<string, PerpsPriceUpdate>>[] = [];

  constructor() {
    // Adds the default prices and applies the profile, which the field values above do not do.
    this.reset();
  }

  static getInstance(): PerpsE2EMockService {
    // Created on first use, so a profile that was set earlier already applies.
    PerpsE2EMockService.#instance ??= new PerpsE2EMockService();
    return PerpsE2EMockService.#instance;
  }

  /** Takes effect at the next `reset`. */
  static setProfile(profile: MockProfile): void {
    PerpsE2EMockService.#profile = profile;
  }

  /**
   * Goes back to the start of the chosen profile. The counters restart too, so a test sees the
   * same order and fill ids after each reset.
   */
  reset(): void {
    this.mockAccount = createAccount();
    this.mockPositions = [];
    this.mockOrders = [];
    this.mockOrdersHistory = [];
    this.mockOrderFills = [];
    this.mockUserHistory = [];
    this.mockPricesMap = this.buildDefaultPrices();
    this.orderMeta.clear();
    this.orderIdCounter = 1;
    this.fillIdCounter = 1;
    if (PerpsE2EMockService.#profile === 'empty') {
      const nothing = { spendableBalance: '0', withdrawableBalance: '0', totalBalance: '0' };
      this.mockAccount = { ...this.mockAccount, ...nothing, marginUsed: '0', unrealizedPnl: '0' };
    }
    if (PerpsE2EMockService.#profile === 'position') {
      // Value 0.1 * 45000 = 4500 and margin 4500 / 10 = 450. The spendable balance falls from 8000
      // to 7550, the margin used rises from 2000 to 2450, and the liquidation price is 40950. This
      // must follow the resets above, which would wipe the position.
      this.mockPlaceOrder({
        symbol: 'BTC',
        isBuy: true,
        size: '0.1',
        orderType: 'market',
        leverage: 10,
        currentPrice: 45_000,
      });
    }
    this.notifyPositions();
    this.notifyAccount();
    this.notifyOrders();
  }

  // Actions of the account.

  mockPlaceOrder(params: MockOrderParams): PerpsOrderResult {
    const { symbol, isBuy, size, orderType, price } = params;
    const orderId = `mock_order_${this.orderIdCounter++}`;
    const side = isBuy ? 'buy' : 'sell';
    // `||` also turns a leverage of 0 into 1, since the margin is the value divided by it.
    const leverage = params.leverage || 1;
    const timestamp = Date.now();
    // A limit order takes no margin while it rests. It is not compared with the present price
    // here, so even one within reach waits for the next `mockPushPrice`. Without a price, it is
    // carried out as a market order.
    if (orderType === 'limit' && price) {
      const rest = { size, originalSize: size, remainingSize: size, filledSize: '0', price, timestamp };
      this.mockOrders = [...this.mockOrders, { orderId, symbol, side, orderType, status: 'open', ...rest }];
      this.orderMeta.set(orderId, { leverage });
      this.notifyOrders();
      return { success: true, orderId };
    }

    // `||` replaces NaN and 0 as well as a missing price.
    const entry = params.currentPrice || DEFAULT_ENTRY_PRICE;
    this.#openPosition({ symbol, isBuy, size: read(size), entry, leverage });
    this.#addFill({
      orderId,
      symbol,
      side,
      size,
      price: write(entry),
      fee: '2.50',
      pnl: '0.00',
      direction: isBuy ? 'Open Long' : 'Open Short',
    });
    // The fill must be listed by now, because subscribers to order fills are told through the
    // position callbacks.
    this.notifyPositions();
    this.notifyAccount();
    return { success: true, orderId };
  }

  /**
   * Moves the margin from the spendable balance to the margin used and adds the position. The
   * total balance stays the same, since nothing is won or lost yet. Telling the listeners is left
   * to the callers.
   */
  #openPosition(opened: { symbol: string; isBuy: boolean; size: number; entry: number; leverage: number }): void {
    const { symbol, isBuy, entry, leverage } = opened;
    const size = Math.abs(opened.size);
    const value = opened.size * entry;
    const margin = value / leverage;
    const spendable = write(read(this.mockAccount.spendableBalance) - margin);
    this.mockAccount = {
      ...this.mockAccount,
      spendableBalance: spendable,
      withdrawableBalance: spendable,
      marginUsed: write(read(this.mockAccount.marginUsed) + margin),
    };
    // A short is stored with a negative size. That sign is what later tells the two directions
    // apart for profit, closing and liquidation.
    this.mockPositions = [
      ...this.mockPositions,
      {
        symbol,
        entryPrice: write(entry),
        size: write(isBuy ? size : -size),
        positionValue: write(value),
        unrealizedPnl: '0',
        marginUsed: write(margin),
        leverage: { type: 'cross', value: leverage },
        liquidationPrice: this.calculateMockLiquidationPrice(entry, leverage, isBuy),
        maxLeverage: 50,
        returnOnEquity: '0',
        cumulativeFunding: { allTime: '0', sinceChange: '0', sinceOpen: '0' },
        takeProfitCount: 0,
        stopLossCount: 0,
      },
    ];
  }

  mockClosePosition(symbol: string): PerpsOrderResult {
    const position = this.#findPosition(symbol);
    if (!position) return { success: false, error: 'Position not found' };
    const orderId = `mock_close_${this.orderIdCounter}`;
    // The fill shows the latest known price, or the entry price if the symbol has none. The profit
    // is not worked out here: it is the `unrealizedPnl` that the last price change stored in the
    // position.
    this.#close(position, { orderId, price: this.mockPricesMap[symbol]?.price ?? position.entryPrice });
    this.orderIdCounter++;
    this.notifyPositions();
    this.notifyAccount();
    return { success: true, orderId };
  }

  /**
   * Only open orders can be canceled; another id gives an error and changes nothing. No balance
   * moves, because a resting order holds no margin.
   */
  mockCancelOrder(orderId: string): PerpsOrderResult {
    const order = this.mockOrders.find((one) => one.orderId === orderId);
    if (!order) return { success: false, error: 'Order not found' };
    this.mockOrders = this.mockOrders.filter((one) => one !== order);
    this.mockOrdersHistory = [...this.mockOrdersHistory, { ...order, status: 'canceled', lastUpdated: Date.now() }];
    this.notifyOrders();
    return { success: true, orderId };
  }

  /**
   * Sets both prices at once, so one that is left out is cleared from the position. Each given
   * price also becomes a resting order for the position's whole size, which `mockPushPrice` fills
   * when it is reached.
   */
  mockUpdatePositionTPSL(params: {
    symbol: string;
    takeProfitPrice?: string;
    stopLossPrice?: string;
  }): PerpsOrderResult {
    const { symbol, takeProfitPrice, stopLossPrice } = params;
    const position = this.#findPosition(symbol);
    if (!position) return { success: false, error: 'Position not found' };
    const updated = {
      ...position,
      takeProfitPrice,
      stopLossPrice,
      takeProfitCount: takeProfitPrice ? 1 : 0,
      stopLossCount: stopLossPrice ? 1 : 0,
    };
    this.mockPositions = this.mockPositions.map((one) => (one === position ? updated : one));
    const timestamp = Date.now();
    const addTrigger = (prefix: string, detailedOrderType: string, price: string | undefined) => {
      if (!price) return;
      const size = write(Math.abs(read(position.size)));
      // `isReduceOnlyTpslOrder` recognizes these orders by both flags and the words in
      // `detailedOrderType`. Without them, the order would be filled as a plain limit order and
      // open a position. A long is closed by a sell, a short by a buy.
      const order: PerpsOrder = {
        orderId: `${prefix}_${this.orderIdCounter++}`,
        symbol,
        side: read(position.size) >= 0 ? 'sell' : 'buy',
        orderType: 'limit',
        size,
        originalSize: size,
        remainingSize: size,
        filledSize: '0',
        price,
        status: 'open',
        timestamp,
        detailedOrderType,
        isTrigger: true,
        reduceOnly: true,
      };
      this.mockOrders = [...this.mockOrders, order];
    };
    addTrigger('tp', 'Take Profit Limit', takeProfitPrice);
    addTrigger('sl', 'Stop Loss Limit', stopLossPrice);
    this.notifyOrders();
    this.notifyPositions();
    return { success: true };
  }

  mockWithdraw({ amount }: { amount: string }): PerpsWithdrawResult {
    // The whole spendable balance may be withdrawn. More than that fails and changes nothing.
    if (read(amount) > read(this.mockAccount.spendableBalance))
      return { success: false, error: 'Insufficient balance' };
    this.#moveBalance(-read(amount));
    const now = Date.now();
    return {
      success: true,
      txHash: `0x${Math.random().toString(16).slice(2)}`,
      withdrawalId: `mock_withdrawal_${now}`,
      estimatedArrivalTime: now + ARRIVAL_MS,
    };
  }

  mockDepositUSD(amount = '0'): { success: boolean } {
    const dollars = read(amount);
    // Refuses zero, negative amounts and text that is not a number, so a deposit cannot write NaN
    // into the balances. A missing amount counts as '0' and is refused too.
    if (!Number.isFinite(dollars) || dollars <= 0) return { success: false };
    this.#moveBalance(dollars);
    return { success: true };
  }

  /**
   * Changes the spendable, withdrawable and total balance by the same sum and leaves the margin
   * alone. A deposit of 500 into the default account gives 8500 spendable and 10500 in total.
   */
  #moveBalance(dollars: number): void {
    const spendable = write(read(this.mockAccount.spendableBalance) + dollars);
    const totalBalance = write(read(this.mockAccount.totalBalance) + dollars);
    this.mockAccount = {
      ...this.mockAccount,
      spendableBalance: spendable,
      withdrawableBalance: spendable,
      totalBalance,
    };
    this.notifyAccount();
  }

  // Actions of the market.

  /**
   * Changes a market's price, fills the orders that it reaches, and liquidates the positions that have lost their
   * margin.
   */
  mockPushPrice(symbol: string, price: string): void {
    const mark = read(price);
    // Leaves before anything has changed if the price is not a number.
    if (!Number.isFinite(mark)) return;
    // Later spreads win: defaults for an unknown symbol, then what is known of it, then the new
    // price. Fields such as `bestBid` keep their old values.
    const record = {
      ...createPrice(symbol),
      ...this.mockPricesMap[symbol],
      price,
      markPrice: price,
      timestamp: Date.now(),
    };
    this.mockPricesMap = { ...this.mockPricesMap, [symbol]: record };
    // The profit must be updated before the orders are looked at, because a triggered close
    // settles the stored figure. With an entry at 45000 and a mark of 46000, a size of 0.1 gives
    // 100.00 and a size of -0.1 gives -100.00.
    this.mockPositions = this.mockPositions.map((position) =>
      position.symbol === symbol
        ? { ...position, unrealizedPnl: ((mark - read(position.entryPrice)) * read(position.size)).toFixed(2) }
        : position,
    );
    this.#writeUnrealizedPnl();

    const closedSymbols = new Set<string>();
    // Removing an order assigns a new array, so this loop still runs over the orders as they were
    // at its start.
    for (const order of this.mockOrders) {
      if (order.symbol !== symbol || !this.shouldFillLimitOrderAtMark(order, mark)) continue;
      const isTrigger = this.isReduceOnlyTpslOrder(order);
      // A trigger that finds no position is not filled.
      if (isTrigger && !this.performReduceOnlyTriggerClose(order, closedSymbols)) continue;
      if (!isTrigger) this.#fillLimitOrder(order);
      this.mockOrders = this.mockOrders.filter((one) => one !== order);
    }
    // Once a take profit has closed the position, its stop loss has nothing left to close, and the
    // reverse. The remaining triggers of that symbol are therefore dropped.
    this.mockOrders = this.mockOrders.filter(
      (order) => !closedSymbols.has(order.symbol) || !this.isReduceOnlyTpslOrder(order),
    );
    // Comes after the orders, so that a stop loss reached by the same price closes the position
    // before it can be liquidated.
    this.applyLiquidationChecksForSymbol(symbol, record);
    // Loops over a copy, because a listener may unsubscribe while it is called, and removing it
    // from the live array would make the loop skip the next one.
    for (const listener of [...this.priceCallbacks]) listener(this.mockPricesMap);
    this.notifyOrders();
    this.notifyPositions();
    this.notifyAccount();
  }

  /**
   * Opens the position at the order's own price and not at the mark: a buy at 44000 that is
   * reached by a price of 43500 still enters at 44000.
   */
  #fillLimitOrder({ orderId, symbol, side, size, price }: PerpsOrder): void {
    const isBuy = side === 'buy';
    const { leverage = 1 } = this.orderMeta.get(orderId) ?? {};
    this.#openPosition({ symbol, isBuy, size: read(size), entry: read(price), leverage });
    const direction = isBuy ? 'Open Long' : 'Open Short';
    this.#addFill({ orderId, symbol, side, size, price, fee: '2.50', pnl: '0.00', direction });
    this.orderMeta.delete(orderId);
  }

  /** Liquidates a position if the present price has passed its liquidation price. Does not change the price. */
  mockForceLiquidation(symbol: string): boolean {
    if (!symbol) return false;
    const isLiquidated = this.applyLiquidationChecksForSymbol(
      symbol,
      this.mockPricesMap[symbol] ?? createPrice(symbol),
    );
    // Listeners hear nothing if no position was liquidated.
    if (isLiquidated) {
      this.notifyPositions();
      this.notifyAccount();
    }
    return isLiquidated;
  }

  /**
   * Tells whether the mark has reached an order; an equal price counts. A plain buy at 44000 fills
   * at 44000 or below, a plain sell at 46000 or above. The stop loss of a long is a sell too, but
   * must fill when the price falls to it, so the direction is reversed for stop losses.
   */
  shouldFillLimitOrderAtMark(order: PerpsOrder, markPrice: number): boolean {
    const price = read(order.price);
    if (Number.isNaN(price)) return false;
    // A stop loss is filled when the price moves against the position; all other orders are filled when it moves in
    // their favour.
    const waitsBelow = order.side === 'buy';
    const isTakeProfit = order.detailedOrderType?.includes('Take Profit');
    const fillsBelow = this.isReduceOnlyTpslOrder(order) && !isTakeProfit ? !waitsBelow : waitsBelow;
    return fillsBelow ? markPrice <= price : markPrice >= price;
  }

  /**
   * Closes the position for a take profit or stop loss and notes the symbol for the caller's
   * cleanup. Returns false if there is no position.
   */
  performReduceOnlyTriggerClose(order: PerpsOrder, closedSymbols: Set<string>): boolean {
    const { orderId, symbol } = order;
    const position = this.#findPosition(symbol);
    if (!position) return false;
    // The market price comes before the order's own, so a jump shows in the fill: a stop at 43000
    // that is reached by a price of 42000 fills at 42000.
    const price = this.mockPricesMap[symbol]?.price || order.price || position.entryPrice;
    this.#close(position, { orderId, price });
    closedSymbols.add(symbol);
    this.orderMeta.delete(orderId);
    return true;
  }

  /**
   * Removes and settles the symbol's positions whose limit is reached: a long at or below its
   * liquidation price, a short at or above it. A long of 0.1 BTC from 45000 with 10x leverage has
   * its limit at 40950. There it has lost 405 of its margin of 450, and 45 go back to the balance.
   * No fill is recorded.
   */
  applyLiquidationChecksForSymbol(symbol: string, { price }: PerpsPriceUpdate): boolean {
    const mark = read(price);
    const isLost = ({ symbol: of, size, liquidationPrice }: PerpsPosition) => {
      const limit = read(liquidationPrice || '0');
      return of === symbol && (read(size) >= 0 ? mark <= limit : mark >= limit);
    };
    const lost = this.mockPositions.filter(isLost);
    // The lost positions leave the list before the first is settled, because `#settle` adds up the
    // unrealized profit of those still in it.
    this.mockPositions = this.mockPositions.filter((position) => !lost.includes(position));
    for (const position of lost) this.#settle(position);
    return lost.length > 0;
  }

  /**
   * Removes the position, settles it and records a fill on the opposite side. Telling the
   * listeners is left to the callers, which still have orders or counters to update.
   */
  #close(position: PerpsPosition, { orderId, price }: { orderId: string; price: string }): void {
    const { symbol } = position;
    const isLong = read(position.size) >= 0;
    this.mockPositions = this.mockPositions.filter((one) => one.symbol !== symbol);
    this.#settle(position);
    this.#addFill({
      orderId,
      symbol,
      side: isLong ? 'sell' : 'buy',
      size: write(Math.abs(read(position.size))),
      price,
      fee: '0.00',
      pnl: read(position.unrealizedPnl || '0').toFixed(2),
      direction: isLong ? 'Close Long' : 'Close Short',
    });
  }

  /** Returns the margin and the profit to the balance. The position is already removed from the list. */
  #settle({ marginUsed, unrealizedPnl }: PerpsPosition): void {
    const margin = read(marginUsed || '0');
    const profit = read(unrealizedPnl || '0');
    const { mockAccount: account } = this;
    // With a margin of 450 and a profit of 100, a spendable balance of 7550 becomes 8100 and a
    // margin used of 2450 becomes 2000. The total grows by the profit alone, from 10000 to 10100,
    // because it included the margin all along.
    const spendable = write(read(account.spendableBalance) + margin + profit);
    const settled: Settled = {
      spendableBalance: spendable,
      withdrawableBalance: spendable,
      marginUsed: write(read(account.marginUsed) - margin),
      totalBalance: write(read(account.totalBalance) + profit),
    };
    this.mockAccount = { ...account, ...settled };
    this.#writeUnrealizedPnl();
  }

  /**
   * Makes the account's figure the sum over the open positions. With none left it becomes '0.00',
   * whatever the account started with.
   */
  #writeUnrealizedPnl(): void {
    this.mockAccount = { ...this.mockAccount, unrealizedPnl: this.computeTotalUnrealizedPnl().toFixed(2) };
  }

  /**
   * Fills are appended, so the list runs from oldest to newest. Their ids have a counter of their
   * own, apart from the order ids.
   */
  #addFill(fill: Omit<PerpsOrderFill, 'feeToken' | 'timestamp' | 'tradeId'>): void {
    const tradeId = `mock_fill_${this.fillIdCounter++}`;
    this.mockOrderFills = [...this.mockOrderFills, { ...fill, tradeId, feeToken: 'USDC', timestamp: Date.now() }];
  }

  #findPosition(symbol: string): PerpsPosition | undefined {
    return this.mockPositions.find((position) => position.symbol === symbol);
  }

  /**
   * Entry 45000 with leverage 10 has a margin of 4500 per coin, and 90% of that is 4050. A long is
   * thus liquidated at 40950 and a short at 49050. Higher leverage brings the limit closer to the
   * entry.
   */
  calculateMockLiquidationPrice(entryPrice: number, leverage: number, isLong: boolean): string {
    const distance = (entryPrice / leverage) * LIQUIDATION_SHARE;
    return write(isLong ? entryPrice - distance : entryPrice + distance);
  }

  computeTotalUnrealizedPnl(): number {
    return this.mockPositions.reduce((sum, { unrealizedPnl }) => sum + read(unrealizedPnl || '0'), 0);
  }

  /**
   * All three signs must be present. This decides whether a reached order closes a position or
   * opens one.
   */
  isReduceOnlyTpslOrder({ isTrigger, reduceOnly, detailedOrderType = '' }: PerpsOrder): boolean {
    return Boolean(isTrigger && reduceOnly && /Take Profit|Stop Loss/.test(detailedOrderType));
  }

  // Reads of the state.

  getMockAccountState(): PerpsAccountState {
    // Returns the object itself and not a copy. A caller's reference keeps its old values, because
    // later changes put a new object in its place.
    return this.mockAccount;
  }

  getMockPositions(): PerpsPosition[] {
    return this.mockPositions;
  }

  getMockUserHistory(): PerpsUserHistoryItem[] {
    return this.mockUserHistory;
  }

  getMockMarkets(): PerpsMarketData[] {
    // Counted from the moment of the call, so each call moves the next funding eight hours ahead
    // again.
    const nextFundingTime = Date.now() + FUNDING_INTERVAL_HOURS * 3_600_000;
    return MARKETS.map((market) => ({ ...market, nextFundingTime, fundingIntervalHours: FUNDING_INTERVAL_HOURS }));
  }

  /**
   * Builds new records on each call, keyed by symbol, with a mark price equal to the price.
   * `PRICES` itself stays unchanged.
   */
  buildDefaultPrices(): Record<string, PerpsPriceUpdate> {
    const timestamp = Date.now();
    const prices = PRICES.map((price) => ({ ...price, markPrice: price.price, timestamp, isTradable: true }));
    return Object.fromEntries(prices.map((price) => [price.symbol, price]));
  }

  /**
   * Loops over a copy, as for the prices, so that listeners may unsubscribe while they are told.
   */
  notifyPositions(): void {
    for (const listener of [...this.positionCallbacks]) listener(this.mockPositions);
  }

  notifyAccount(): void {
    for (const listener of [...this.accountCallbacks]) listener(this.mockAccount);
  }

  notifyOrders(): void {
    for (const listener of [...this.ordersCallbacks]) listener(this.mockOrders);
  }
}

/**
 * Gives NaN for text that does not start with a number, and ignores what follows the number.
 */
const read = (text: string) => Number.parseFloat(text);
/**
 * Does not round or pad: '8000.00' less 450 is written as '7550'. Tests should compare amounts as
 * numbers.
 */
const write = (value: number) => String(value);

/**
 * The spendable balance and the margin used add up to the total, 8000 + 2000 = 10000. Opening a
 * position keeps that sum.
 */
const createAccount = (): PerpsAccountState => ({
  spendableBalance: '8000.00',
  withdrawableBalance: '8000.00',
  marginUsed: '2000.00',
  unrealizedPnl: '150.00',
  returnOnEquity: '0',
  totalBalance: '10000.00',
});

/**
 * The base for a symbol that has no price record yet, so that `mockPushPrice` can add new symbols
 * with all fields filled.
 */
const createPrice = (symbol: string): PerpsPriceUpdate => ({
  symbol,
  price: '0',
  markPrice: '0',
  timestamp: Date.now(),
  percentChange24h: '0',
  bestBid: '0',
  bestAsk: '0',
  spread: '0',
  funding: 0,
  openInterest: 0,
  volume24h: 0,
  isTradable: true,
});

/**
 * Texts for display in the market list. The exchange does not calculate with them; its prices come
 * from `PRICES`.
 */
const MARKETS = [
  {
    symbol: 'BTC',
    name: 'Bitcoin',
    maxLeverage: '40x',
    price: '$45,000.00',
    change24h: '+$1,125.00',
    change24hPercent: '+2.5%',
    volume: '$1.2B',
    openInterest: '$500M',
  },
  {
    symbol: 'ETH',
    name: 'Ethereum',
    maxLeverage: '40x',
    price: '$2,500.00',
    change24h: '+$45.00',
    change24hPercent: '+1.8%',
    volume: '$850M',
    openInterest: '$250M',
  },
  {
    symbol: 'SOL',
    name: 'Solana',
    maxLeverage: '40x',
    price: '$98.50',
    change24h: '-$2.30',
    change24hPercent: '-2.3%',
    volume: '$425M',
    openInterest: '$120M',
  },
];

/**
 * Plain decimal text, because `read` must parse it: '$45,000.00' would give NaN. The spread is the
 * best ask less the best bid, for BTC 45005 - 44995 = 10.
 */
const PRICES = [
  {
    symbol: 'BTC',
    price: '45000.00',
    percentChange24h: '2.5',
    bestBid: '44995.00',
    bestAsk: '45005.00',
    spread: '10.00',
    funding: 0.01,
    openInterest: 50_000_000,
    volume24h: 1_000_000,
  },
  {
    symbol: 'ETH',
    price: '2500.00',
    percentChange24h: '1.8',
    bestBid: '2499.50',
    bestAsk: '2500.50',
    spread: '1.00',
    funding: 0.005,
    openInterest: 25_000_000,
    volume24h: 500_000,
  },
  {
    symbol: 'SOL',
    price: '100.00',
    percentChange24h: '-2.3',
    bestBid: '99.90',
    bestAsk: '100.10',
    spread: '0.20',
    funding: 0.003,
    openInterest: 12_000_000,
    volume24h: 300_000,
  },
];
