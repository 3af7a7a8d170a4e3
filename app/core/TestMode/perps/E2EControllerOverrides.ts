/*
 * Answers the calls of a perps controller from the simulated exchange. The methods translate
 * parameters and results, while all state stays in `PerpsE2EMockService`. Actions and reads are
 * async; subscriptions go through `follow`, which adds listeners to the service's own arrays and
 * returns a function that removes them.
 */
import type {
  PerpsCancelOrderParams,
  PerpsClosePositionParams,
  PerpsController,
  PerpsMarketInfo,
  PerpsOrderParams,
  PerpsPriceUpdate,
  PerpsUpdateTpslParams,
} from '@nembra/perps-controller';
import { PerpsE2EMockService } from './PerpsE2EMockService';

/** The decimals of an order's size, by coin. */
const SIZE_DECIMALS: Record<string, number> = { BTC: 3, ETH: 4, SOL: 2 };
const DEFAULT_MAX_LEVERAGE = 40;

/**
 * Takes the parameter type of a controller method by its name, so the signatures here follow the
 * controller's.
 */
type Feed<Name extends keyof PerpsController> = PerpsController[Name] extends (params: infer Params) => unknown
  ? Params
  : never;

/** Replaces the controller's own methods with those of the simulated exchange. */
export class E2EControllerOverrides {
  /**
   * Private, so the methods below work only when `this` is an instance of this class. One that is
   * copied to another object must be bound first.
   */
  get #service(): PerpsE2EMockService {
    return PerpsE2EMockService.getInstance();
  }

  async placeOrder({ symbol, isBuy, size, orderType, price, leverage, currentPrice }: PerpsOrderParams) {
    const kind = orderType === 'limit' ? 'limit' : 'market';
    // A symbol without a price gives NaN here, which the service treats as missing and replaces
    // with its default entry price.
    const marked = currentPrice ?? Number.parseFloat(this.#service.mockPricesMap[symbol]?.price ?? '');
    return this.#service.mockPlaceOrder({
      symbol,
      isBuy,
      size,
      orderType: kind,
      price,
      leverage,
      currentPrice: marked,
    });
  }

  async cancelOrder({ orderId }: PerpsCancelOrderParams) {
    return this.#service.mockCancelOrder(orderId);
  }

  async closePosition({ symbol }: PerpsClosePositionParams) {
    // Only the symbol is passed on, so there is no partial close.
    return this.#service.mockClosePosition(symbol);
  }

  async updatePositionTPSL({ symbol, takeProfitPrice, stopLossPrice }: PerpsUpdateTpslParams) {
    return this.#service.mockUpdatePositionTPSL({ symbol, takeProfitPrice, stopLossPrice });
  }

  async calculateLiquidationPrice({ entryPrice, leverage, direction }: Feed<'calculateLiquidationPrice'>) {
    return this.#service.calculateMockLiquidationPrice(entryPrice, leverage, direction === 'long');
  }

  async getAccountState() {
    return this.#service.getMockAccountState();
  }

  async getPositions() {
    return this.#service.getMockPositions();
  }

  async getMarkets(): Promise<PerpsMarketInfo[]> {
    // BTC, the first market, becomes `szDecimals` 3, `maxLeverage` 40 and `marginTableId` 0. Coins
    // without an entry in the table get 2 decimals.
    return this.#service.getMockMarkets().map(({ symbol, maxLeverage }, index) => ({
      name: symbol,
      szDecimals: SIZE_DECIMALS[symbol] ?? 2,
      maxLeverage: parseMockMaxLeverageFormatted(maxLeverage),
      marginTableId: index,
    }));
  }

  async getOrders() {
    // Open orders come first, then the canceled ones.
    return [...this.#service.mockOrders, ...this.#service.mockOrdersHistory];
  }

  async getOrderFills() {
    return this.#service.mockOrderFills;
  }

  async getFunding() {
    return [];
  }

  subscribeToAccount({ callback }: Feed<'subscribeToAccount'>) {
    return follow(this.#service.accountCallbacks, callback, this.#service.getMockAccountState());
  }

  subscribeToPositions({ callback }: Feed<'subscribeToPositions'>) {
    return follow(this.#service.positionCallbacks, callback, this.#service.getMockPositions());
  }

  subscribeToOrders({ callback }: Feed<'subscribeToOrders'>) {
    return follow(this.#service.ordersCallbacks, callback, this.#service.mockOrders);
  }

  /** Fills only arise from trades, which also change a position, so this uses the positions' callbacks. */
  subscribeToOrderFills({ callback }: Feed<'subscribeToOrderFills'>) {
    // Ignores the positions it is given and sends the full list of fills. This relies on the
    // service adding a fill before it announces the positions.
    const tell = () => callback(this.#service.mockOrderFills, true);
    return follow(this.#service.positionCallbacks, tell, this.#service.getMockPositions());
  }

  subscribeToPrices({ symbols, callback }: Feed<'subscribeToPrices'>) {
    // Runs on each price change, also of other symbols, and sends an empty list if none of the
    // wanted symbols has a price.
    const tell = (prices: Record<string, PerpsPriceUpdate>) =>
      callback(Object.values(prices).filter(({ symbol }) => symbols.includes(symbol)));
    return follow(this.#service.priceCallbacks, tell, this.#service.mockPricesMap);
  }
}

/** Calls the listener with the present value and on each change, until the returned function is called. */
function follow<Value>(listeners: ((value: Value) => void)[], listener: (value: Value) => void, present: Value) {
  listeners.push(listener);
  listener(present);
  return () => {
    const place = listeners.indexOf(listener);
    // A second call finds nothing. Without the check, `splice(-1, 1)` would remove the last
    // listener, which belongs to someone else.
    if (place >= 0) listeners.splice(place, 1);
  };
}

/** Reads a leverage such as "40x". */
export function parseMockMaxLeverageFormatted(text: string): number {
  // `parseInt` stops at the "x", so "40x" gives 40. Text without a number gives NaN, which fails
  // the comparison and leads to the default, as a negative number does.
  const leverage = Number.parseInt(text.trim(), 10);
  return leverage >= 0 ? leverage : DEFAULT_MAX_LEVERAGE;
}
