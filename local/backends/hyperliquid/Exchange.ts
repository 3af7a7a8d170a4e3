import type { Hex } from 'viem';
import { toHex } from 'viem/utils';
import { Account, equityOf, maintenanceOf, type Position } from './Account';
import { applyTrade, charge, directionOf, feesOf, type Trade } from './accounting';
import { abs, divideUp, least, most, sum, writeUnits, writeUsd } from './amounts';
import { findRefusal, hasTicks, lacksMargin, type OrderWish } from './checkOrder';
import { Market } from './Market';
import { crowd, type DexSeed, dexSeeds } from './marketSeeds';
import { isActive, isOpen, isReached, type Order, type OrderState } from './Order';
import { type Twap, TwapDesk } from './TwapDesk';

const HOUR_MS = 3_600_000;
const BILLION = 1_000_000_000n;
const MAKER_LEVELS = 12;

export type Outcome = { order: Order; error?: undefined } | { order?: Order; error: string };

/** One network of the exchange, with its markets, users and orders. */
export class Exchange {
  readonly dexes: readonly DexSeed[];
  readonly markets: readonly Market[];
  readonly accounts = new Map<string, Account>();
  readonly twaps = new TwapDesk(this);
  readonly #listeners = new Set<() => void>();
  #lastId = 77_000_000_000;
  #fundedUntil: number;
  #driftedAt: number;

  constructor(
    readonly network: 'mainnet' | 'testnet',
    readonly now: () => number,
    private readonly isLively: boolean,
    extraMarkets = 0,
  ) {
    const startsAt = now();
    this.dexes = extraMarkets > 0 ? crowd(dexSeeds[network], extraMarkets) : dexSeeds[network];
    this.markets = this.dexes.flatMap((dex, place) => {
      const firstId = place === 0 ? 0 : 100_000 + place * 10_000;
      return dex.markets.map((seed, index) => new Market(seed, dex, firstId + index, startsAt));
    });
    this.#fundedUntil = Math.floor(startsAt / HOUR_MS) * HOUR_MS;
    this.#driftedAt = startsAt;
  }

  onChange(listener: () => void): () => void {
    this.#listeners.add(listener);
    return () => void this.#listeners.delete(listener);
  }

  changed(): void {
    for (const listener of this.#listeners) listener();
  }

  newId(): number {
    return ++this.#lastId;
  }

  newHash(): Hex {
    return toHex(this.newId(), { size: 32 });
  }

  findMarket(coin: string): Market | undefined {
    return this.markets.find((market) => market.coin === coin);
  }

  findDex(name = ''): DexSeed | undefined {
    return this.dexes.find((dex) => dex.name === name);
  }

  /** Finds an account; an address that never had money here has none. */
  find(address: string): Account | undefined {
    return this.accounts.get(address.toLowerCase());
  }

  open(address: string): Account {
    const known = this.find(address);
    if (known) return known;
    const account = new Account(address.toLowerCase() as Hex, this.dexes);
    this.accounts.set(account.address, account);
    return account;
  }

  /** Books a deposit that arrived over the bridge. */
  credit(address: string, amount: bigint): void {
    const account = this.open(address);
    account.addDollars(amount);
    account.ledger.push({ time: this.now(), hash: this.newHash(), delta: { type: 'deposit', usdc: writeUsd(amount) } });
    this.#noteValue(account);
    this.changed();
  }

  /**
   * Brings the exchange up to the present: drifts prices, pays the funding of every full hour, and trades due TWAP
   * slices.
   */
  advance(): void {
    const now = this.now();
    if (this.isLively && now - this.#driftedAt >= 2_000) this.#drift(now);
    for (;;) {
      const nextFunding = this.#fundedUntil + HOUR_MS;
      const nextSlice = this.twaps.nextAt;
      if (Math.min(nextFunding, nextSlice) > now) return;
      if (nextSlice <= nextFunding) this.twaps.trade();
      else {
        this.#fundedUntil = nextFunding;
        this.#payFunding(nextFunding);
      }
      this.changed();
    }
  }

  #drift(now: number): void {
    this.#driftedAt = now;
    for (const market of this.markets) {
      if (market.seed.isDelisted) continue;
      const price = market.history.driftTo(now);
      market.history.note(now, price);
      this.#move(market, market.toPrice(price));
    }
    this.changed();
  }

  setPrice(market: Market, price: number): void {
    market.history.restart(this.now(), price);
    this.#move(market, market.toPrice(price));
    this.changed();
  }

  #move(market: Market, mark: bigint): void {
    market.mark = mark;
    market.isQuoteOld = true;
    const isUsed = [...this.accounts.values()].some(
      (account) =>
        account.positions.has(market) || account.orders.some((order) => order.market === market && isOpen(order)),
    );
    if (!isUsed) return;
    this.quote(market);
    for (const account of this.accounts.values()) {
      for (const order of account.orders.filter((one) => one.market === market && isActive(one))) this.#fire(order);
    }
    this.#liquidate();
  }

  /** The market maker replaces its orders with new ones around the price. */
  quote(market: Market): void {
    if (!market.isQuoteOld || market.seed.isDelisted) return;
    market.isQuoteOld = false;
    for (const side of [market.bids, market.asks]) {
      for (const order of side.filter(({ account }) => !account)) market.remove(order);
    }
    const tick = market.tickAt(market.mark);
    const step = most(tick, (market.mark / 10_000n / tick) * tick);
    const usual = most(1n, (100_000n * 1_000_000n) / market.mark);
    const levels = market.offeredSize === undefined ? MAKER_LEVELS : 1;
    for (let level = 1; level <= levels; level++) {
      const size = market.offeredSize ?? usual * BigInt(level);
      if (size === 0n) continue;
      for (const isBuy of [true, false]) {
        const price = market.mark + (isBuy ? -step : step) * BigInt(level);
        if (price > 0n) this.#trade(this.#write({ market, isBuy, price, size, reduceOnly: false, tif: 'Gtc' }));
      }
    }
  }

  /** Checks an order, trades what the book offers and rests the remainder. */
  place(account: Account, wish: OrderWish): Outcome {
    this.quote(wish.market);
    const refusal = findRefusal(account, wish);
    if (refusal) {
      const order = this.#write(wish, account);
      this.#end(order, refusal.state);
      return { order, error: `${refusal.text}. asset=${wish.market.assetId}` };
    }
    const order = this.#write(wish, account);
    if (order.trigger) return { order };
    const reason = this.#run(order, wish.twap);
    return reason ? { order, error: `${reason} asset=${wish.market.assetId}` } : { order };
  }

  /** Places a child order. It waits until its parent is filled; then the first child to fill cancels the other. */
  attach(parent: Order, wish: OrderWish): Outcome {
    if (!hasTicks(wish)) return { error: `Price must be divisible by tick size. asset=${wish.market.assetId}` };
    const reference =
      parent.trigger?.price ?? (parent.tif === 'Gtc' || parent.tif === 'Alo' ? parent.price : wish.market.mark);
    const child = this.#write(wish, parent.account);
    if (isReached(child, reference)) {
      this.#end(child, 'badTriggerPxRejected');
      return { order: child, error: `Invalid TP/SL price. asset=${wish.market.assetId}` };
    }
    child.parent = parent;
    parent.children.push(child);
    return { order: child };
  }

  /** Activates the children of a filled parent. Call it after all orders of an action are placed. */
  releaseChildren(parent: Order): void {
    const filled = parent.originalSize - parent.size;
    if (parent.state === 'filled' || (!isOpen(parent) && filled > 0n && parent.tif !== 'Gtc' && parent.tif !== 'Alo')) {
      for (const child of parent.children.splice(0)) {
        child.size = least(child.size, filled);
        child.originalSize = child.size;
        this.#fire(child);
      }
    } else if (!isOpen(parent)) {
      for (const child of parent.children.splice(0)) this.#end(child, 'canceled');
    }
  }

  cancel(order: Order, state: OrderState = 'canceled'): void {
    if (!isOpen(order)) return;
    order.market.remove(order);
    this.#end(order, state);
    this.releaseChildren(order);
  }

  #write(wish: OrderWish, account?: Account): Order {
    const now = this.now();
    const order: Order = {
      id: this.newId(),
      account,
      market: wish.market,
      isBuy: wish.isBuy,
      price: wish.price,
      size: wish.size,
      originalSize: wish.size,
      reduceOnly: wish.reduceOnly,
      tif: wish.tif,
      trigger: wish.trigger,
      isPositionTpsl: wish.isPositionTpsl ?? false,
      clientId: wish.clientId,
      builder: wish.builder,
      label: wish.label,
      children: [],
      placedAt: now,
      state: 'open',
      stateAt: now,
    };
    account?.orders.push(order);
    return order;
  }

  #end(order: Order, state: OrderState): void {
    order.state = state;
    order.stateAt = this.now();
  }

  /** Executes an order and returns the reason if it fails. */
  #run(order: Order, twap?: Twap): string | undefined {
    this.#trade(order, twap);
    const hasTraded = order.size < order.originalSize;
    if (!isOpen(order) || order.tif === 'Gtc' || order.tif === 'Alo') return undefined;
    const isMarket = order.tif === 'FrontendMarket';
    const refused = isMarket ? 'marketOrderNoLiquidityRejected' : 'iocCancelRejected';
    this.#end(order, hasTraded ? 'canceled' : refused);
    if (hasTraded) return undefined;
    return isMarket
      ? 'No liquidity available for market order.'
      : 'Order could not immediately match against any resting orders.';
  }

  /**
   * Matches an order with the best ones of the other side, the oldest first. The remainder rests if the order allows
   * it.
   */
  #trade(taker: Order, twap?: Twap): void {
    const { market, isBuy } = taker;
    const others = market.sideOf({ isBuy: !isBuy });
    const hash = this.newHash();
    while (taker.size > 0n && isOpen(taker)) {
      const maker = others[0];
      if (!maker || (isBuy ? maker.price > taker.price : maker.price < taker.price)) break;
      if (maker.account && maker.account === taker.account) {
        this.cancel(maker, 'selfTradeCanceled');
        continue;
      }
      const [asked, offered] = [this.#possible(taker), this.#possible(maker)];
      if (offered === 0n) {
        this.cancel(maker, maker.reduceOnly ? 'reduceOnlyCanceled' : 'marginCanceled');
        continue;
      }
      if (asked === 0n) {
        this.#end(taker, taker.reduceOnly ? 'reduceOnlyCanceled' : 'marginCanceled');
        break;
      }
      const size = least(asked, offered);
      const trade = { size, price: maker.price, hash, id: this.newId() };
      this.#fill(maker, { ...trade, isTaker: false });
      this.#fill(taker, { ...trade, isTaker: true, twap });
    }
    if (taker.size > 0n && isOpen(taker) && (taker.tif === 'Gtc' || taker.tif === 'Alo')) market.rest(taker);
  }

  /** The size that the user's position and margin allow now. */
  #possible({ account, market, isBuy, size, price, reduceOnly, tif }: Order): bigint {
    if (!account) return size;
    const held = account.positions.get(market)?.size ?? 0n;
    const closing = held !== 0n && held > 0n !== isBuy ? abs(held) : 0n;
    if (reduceOnly) return least(size, closing);
    return tif !== 'LiquidationMarket' && lacksMargin(account, { market, isBuy, price, size }) ? 0n : size;
  }

  #fill(order: Order, trade: Trade): void {
    order.size -= trade.size;
    const { account, market } = order;
    if (order.size === 0n) {
      market.remove(order);
      this.#end(order, 'filled');
    }
    if (!account) return;
    const before = account.positions.get(market)?.size ?? 0n;
    const profit = applyTrade(account, order, trade);
    const { fee, builderFee } = feesOf(order, trade);
    charge(account, market, fee);
    account.volume += trade.size * trade.price;
    const after = account.positions.get(market)?.size ?? 0n;
    account.fills.unshift({
      coin: market.coin,
      px: writeUnits(trade.price, market.priceDecimals),
      sz: writeUnits(trade.size, market.seed.szDecimals),
      side: order.isBuy ? 'B' : 'A',
      time: this.now(),
      startPosition: writeUnits(before, market.seed.szDecimals),
      dir: directionOf({ before, after, order }),
      closedPnl: writeUsd(profit),
      hash: trade.twap ? toHex(0, { size: 32 }) : trade.hash,
      oid: order.id,
      crossed: trade.isTaker,
      fee: writeUsd(fee),
      tid: trade.id,
      feeToken: market.isUsdc ? 'USDC' : 'USDE',
      twapId: trade.twap?.id ?? null,
      ...(builderFee > 0n && { builderFee: writeUsd(builderFee) }),
      ...(order.clientId && { cloid: order.clientId }),
      ...(order.tif === 'LiquidationMarket' && {
        liquidation: {
          liquidatedUser: account.address,
          markPx: writeUnits(market.mark, market.priceDecimals),
          method: 'market' as const,
        },
      }),
    });
    trade.twap?.note(trade);
    account.settle();
    this.#noteValue(account);
    const isFilled = order.state === 'filled';
    if (isFilled && order.parent) {
      // Cancel the sibling: this exit has closed what it would close.
      for (const sibling of account.orders) {
        if (sibling !== order && sibling.parent === order.parent) this.cancel(sibling, 'siblingFilledCanceled');
      }
    }
    // Cancel the exits of the closed position before those of the new one start.
    if (after === 0n || after > 0n !== before > 0n) this.#cancelExits(account, market, order);
    if (isFilled) this.releaseChildren(order);
  }

  /** Cancels orders that can only reduce a position that no longer exists. */
  #cancelExits(account: Account, market: Market, filled: Order): void {
    for (const order of account.orders) {
      if (order !== filled && order.market === market && order.reduceOnly && isActive(order)) {
        this.cancel(order, 'reduceOnlyCanceled');
      }
    }
  }

  #fire(order: Order): void {
    const { trigger, account, market } = order;
    if (!trigger || trigger.hasFired || !account || !isReached(order, market.mark)) return;
    trigger.hasFired = true;
    const held = account.positions.get(market)?.size ?? 0n;
    if (order.isPositionTpsl) order.size = abs(held);
    if (order.reduceOnly && (held === 0n || held > 0n === order.isBuy)) {
      this.cancel(order, 'reduceOnlyCanceled');
      return;
    }
    this.#end(order, 'triggered');
    order.tif = trigger.isMarket ? 'Ioc' : 'Gtc';
    this.#run(order);
  }

  #payFunding(time: number): void {
    for (const account of this.accounts.values()) {
      for (const position of account.positions.values()) {
        const { market, size, funding } = position;
        const due = size * market.mark * market.fundingRate;
        const paid = due > 0n ? divideUp(due, BILLION) : due / BILLION;
        if (position.isCross) account.addCash(market.dex, -paid);
        else position.cash -= paid;
        funding.allTime += paid;
        funding.sinceOpen += paid;
        funding.sinceChange += paid;
        account.fundings.push({
          time,
          hash: toHex(0, { size: 32 }),
          delta: {
            type: 'funding',
            coin: market.coin,
            usdc: writeUsd(-paid),
            szi: writeUnits(size, market.seed.szDecimals),
            fundingRate: writeUnits(market.fundingRate, 9),
            nSamples: null,
          },
        });
      }
      account.settle();
      this.#noteValue(account, time);
    }
    this.#liquidate();
  }

  #liquidate(): void {
    for (const account of this.accounts.values()) {
      for (const position of [...account.positions.values()]) {
        if (!position.isCross && equityOf(position) < maintenanceOf(position)) this.#takeOver(account, [position]);
      }
      for (const dex of this.dexes) {
        const positions = account.positionsOn(dex, true);
        if (positions.length > 0 && account.poolValue(dex) < account.maintenanceMargin(dex)) {
          this.#takeOver(
            account,
            account.poolOf(dex).flatMap((one) => account.positionsOn(one, true)),
          );
        }
      }
    }
  }

  /** Liquidates positions: sells into the book, and the market maker takes the rest at the mark price. */
  #takeOver(account: Account, positions: readonly Position[]): void {
    const accountValue = writeUsd(account.value);
    const liquidatedNtlPos = writeUsd(sum(positions, ({ market, size }) => market.worth(size)));
    const liquidatedPositions = positions.map(({ market, size }) => ({
      coin: market.coin,
      szi: writeUnits(size, market.seed.szDecimals),
    }));
    const leverageType = positions[0]?.isCross ? 'Cross' : 'Isolated';
    for (const { market, size } of positions) {
      for (const order of account.orders) {
        if (order.market === market && isOpen(order)) this.cancel(order, 'liquidatedCanceled');
      }
      const isBuy = size < 0n;
      const price = isBuy ? market.mark * 2n : 1n;
      const wish = { market, isBuy, price, size: abs(size), reduceOnly: true, tif: 'LiquidationMarket' } as const;
      const order = this.#write(wish, account);
      this.#trade(order);
      if (isOpen(order) && order.size > 0n) {
        const rest = { size: order.size, price: market.mark, hash: this.newHash(), id: this.newId(), isTaker: true };
        this.#fill(order, rest);
      }
    }
    // The market maker, which took the positions over, covers the missing money.
    for (const dex of this.dexes) {
      if (account.positionsOn(dex, true).length === 0 && (account.cash.get(dex.name) ?? 0n) < 0n)
        account.cash.set(dex.name, 0n);
    }
    if ((account.spot.get(0) ?? 0n) < 0n) account.spot.set(0, 0n);
    account.ledger.push({
      time: this.now(),
      hash: this.newHash(),
      delta: { type: 'liquidation', liquidatedNtlPos, accountValue, leverageType, liquidatedPositions },
    });
  }

  #noteValue(account: Account, time = this.now()): void {
    const { value, paidIn } = account;
    account.values.push({ time, value, profit: value - paidIn });
  }
}
