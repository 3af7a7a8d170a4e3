import type {
  UserAbstractionResponse,
  UserFillsResponse,
  UserFundingResponse,
  UserNonFundingLedgerUpdatesResponse,
} from '@nktkas/hyperliquid';
import type { Hex } from 'viem';
import { abs, divideUp, least, most, sum } from './amounts';
import type { Market } from './Market';
import type { DexSeed } from './marketSeeds';
import type { Order } from './Order';

export type Position = {
  market: Market;
  /** Positive for a long position. */
  size: bigint;
  /** The entry value in dollars. */
  entry: bigint;
  leverage: bigint;
  isCross: boolean;
  /** The cash of an isolated position: its margin minus the cost of the coins. */
  cash: bigint;
  funding: { allTime: bigint; sinceOpen: bigint; sinceChange: bigint };
};

export type Leverage = { isCross: boolean; value: bigint };

/** One user on one network. The books balance exactly: what one user pays, another receives. */
export class Account {
  /**
   * For each DEX, the cash outside of isolated positions. Buying coins lowers it, and their value counts in its
   * place.
   */
  readonly cash = new Map<string, bigint>();
  /** Spot balances, by token index. */
  readonly spot = new Map<number, bigint>();
  readonly positions = new Map<Market, Position>();
  readonly leverages = new Map<Market, Leverage>();
  readonly builderFees = new Map<string, bigint>();
  readonly orders: Order[] = [];
  readonly fills: UserFillsResponse = [];
  readonly fundings: UserFundingResponse = [];
  readonly ledger: UserNonFundingLedgerUpdatesResponse = [];
  readonly values: { time: number; value: bigint; profit: bigint }[] = [];
  mode: UserAbstractionResponse = 'default';
  referrerCode?: string;
  volume = 0n;
  /** Deposits minus withdrawals. */
  paidIn = 0n;

  constructor(
    /** In lower case. */
    readonly address: Hex,
    private readonly dexes: readonly DexSeed[],
  ) {}

  /** Whether one balance is the margin of all positions. */
  get isUnified(): boolean {
    return this.mode === 'unifiedAccount' || this.mode === 'portfolioMargin';
  }

  leverageOf(market: Market): Leverage {
    const initial = { isCross: !market.seed.marginMode, value: least(20n, market.maxLeverage) };
    return this.leverages.get(market) ?? initial;
  }

  addCash(dex: DexSeed, amount: bigint): void {
    this.cash.set(dex.name, (this.cash.get(dex.name) ?? 0n) + amount);
  }

  addSpot(token: number, amount: bigint): void {
    this.spot.set(token, (this.spot.get(token) ?? 0n) + amount);
  }

  /** Deposits dollars, or withdraws them with a negative amount. */
  addDollars(amount: bigint): void {
    if (this.isUnified) this.addSpot(0, amount);
    else this.addCash(this.dexes.find(({ name }) => name === '')!, amount);
    this.paidIn += amount;
  }

  positionsOn(dex: DexSeed, isCross?: boolean): Position[] {
    return [...this.positions.values()].filter(
      (position) => position.market.dex === dex && (isCross === undefined || position.isCross === isCross),
    );
  }

  /** The DEXs that share their margin with this one. */
  poolOf(dex: DexSeed): readonly DexSeed[] {
    return this.isUnified && dex.collateralToken === 0
      ? this.dexes.filter(({ collateralToken }) => collateralToken === 0)
      : [dex];
  }

  /** The value of a DEX's cross positions and its cash. */
  crossValue(dex: DexSeed): bigint {
    return (this.cash.get(dex.name) ?? 0n) + sum(this.positionsOn(dex, true), worthOf);
  }

  poolValue(dex: DexSeed): bigint {
    const shared = this.isUnified && dex.collateralToken === 0 ? (this.spot.get(0) ?? 0n) : 0n;
    return shared + sum(this.poolOf(dex), (one) => this.crossValue(one));
  }

  initialMargin(dex: DexSeed): bigint {
    return sum(this.poolOf(dex), (one) => sum(this.positionsOn(one, true), marginOf));
  }

  maintenanceMargin(dex: DexSeed): bigint {
    return sum(this.poolOf(dex), (one) => sum(this.positionsOn(one, true), maintenanceOf));
  }

  /** The margin available for a new position. */
  free(dex: DexSeed): bigint {
    return this.poolValue(dex) - this.initialMargin(dex);
  }

  /** The amount that can be withdrawn: at least a tenth of the open positions' value has to stay as margin. */
  withdrawable(dex: DexSeed): bigint {
    const held = sum(this.poolOf(dex), (one) =>
      sum(this.positionsOn(one, true), ({ market, size }) => market.worth(size)),
    );
    return most(0n, this.poolValue(dex) - most(this.initialMargin(dex), held / 10n));
  }

  /** The account's total value in dollars. */
  get value(): bigint {
    const dollars = this.dexes.filter(({ collateralToken }) => collateralToken === 0);
    return (
      (this.spot.get(0) ?? 0n) +
      sum(dollars, (dex) => this.crossValue(dex) + sum(this.positionsOn(dex, false), equityOf))
    );
  }

  /** For a unified account, moves all cash that no open position needs from the DEXs into the common balance. */
  settle(): void {
    if (!this.isUnified) return;
    for (const dex of this.dexes) {
      if (dex.collateralToken !== 0) continue;
      const bound = sum(this.positionsOn(dex, true), ({ size, entry }) => (size > 0n ? -entry : entry));
      this.addSpot(0, (this.cash.get(dex.name) ?? 0n) - bound);
      this.cash.set(dex.name, bound);
    }
  }
}

export const worthOf = ({ market, size }: Position): bigint => size * market.mark;

/** What remains of an isolated position if it is closed now. */
export const equityOf = (position: Position): bigint => position.cash + worthOf(position);

export const marginOf = ({ market, size, leverage }: Position): bigint => divideUp(market.worth(size), leverage);

/** The maintenance margin: half of the initial margin at the market's highest leverage. */
export const maintenanceOf = ({ market, size }: Position): bigint =>
  divideUp(market.worth(size), 2n * market.maxLeverage);

export const profitOf = (position: Position): bigint =>
  worthOf(position) - (position.size > 0n ? position.entry : -position.entry);

const MORE_DECIMALS = 10_000n;

/** The liquidation price, with four more decimals than other prices; undefined if no price liquidates the position. */
export function liquidationPriceOf(account: Account, position: Position): bigint | undefined {
  const { market, size, isCross } = position;
  const others = isCross
    ? account.poolValue(market.dex) -
      worthOf(position) -
      (account.maintenanceMargin(market.dex) - maintenanceOf(position))
    : position.cash;
  // others + size x price = |size| x price / (2 x maxLeverage)
  const twice = 2n * market.maxLeverage;
  const price = (-others * twice * MORE_DECIMALS) / (size * twice - abs(size));
  return price > 0n ? price : undefined;
}
