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
  /** Above zero for a long. */
  size: bigint;
  /** What the coins were bought or sold for. */
  entry: bigint;
  leverage: bigint;
  isCross: boolean;
  /** The money of an isolated position: its margin, less what the coins cost. */
  cash: bigint;
  funding: { allTime: bigint; sinceOpen: bigint; sinceChange: bigint };
};

export type Leverage = { isCross: boolean; value: bigint };

/** One user on one network. All sums are exact: what one side pays, another gets. */
export class Account {
  /** By DEX, what is not in isolated positions. Coins bought make it less, and their worth makes up for that. */
  readonly cash = new Map<string, bigint>();
  /** By the index of the token. */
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
  /** What came in, less what went out. */
  paidIn = 0n;

  constructor(
    /** In small letters. */
    readonly address: Hex,
    private readonly dexes: readonly DexSeed[],
  ) {}

  /** One balance stands behind all positions. */
  get isUnified(): boolean {
    return this.mode === 'unifiedAccount' || this.mode === 'portfolioMargin';
  }

  leverageOf(market: Market): Leverage {
    const initial = { isCross: !market.seed.onlyIsolated, value: least(20n, market.maxLeverage) };
    return this.leverages.get(market) ?? initial;
  }

  addCash(dex: DexSeed, amount: bigint): void {
    this.cash.set(dex.name, (this.cash.get(dex.name) ?? 0n) + amount);
  }

  addSpot(token: number, amount: bigint): void {
    this.spot.set(token, (this.spot.get(token) ?? 0n) + amount);
  }

  /** Dollars that come from outside or go there. */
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

  /** The DEXs whose money this one's positions share. */
  poolOf(dex: DexSeed): readonly DexSeed[] {
    return this.isUnified && dex.collateralToken === 0
      ? this.dexes.filter(({ collateralToken }) => collateralToken === 0)
      : [dex];
  }

  /** What the cross positions of a DEX and their money are worth. */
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

  /** What a new position may use. */
  free(dex: DexSeed): bigint {
    return this.poolValue(dex) - this.initialMargin(dex);
  }

  /** What may leave: a tenth of all that is held has to stay behind it, whatever the leverage. */
  withdrawable(dex: DexSeed): bigint {
    const held = sum(this.poolOf(dex), (one) =>
      sum(this.positionsOn(one, true), ({ market, size }) => market.worth(size)),
    );
    return most(0n, this.poolValue(dex) - most(this.initialMargin(dex), held / 10n));
  }

  /** All that it has in dollars. */
  get value(): bigint {
    const dollars = this.dexes.filter(({ collateralToken }) => collateralToken === 0);
    return (
      (this.spot.get(0) ?? 0n) +
      sum(dollars, (dex) => this.crossValue(dex) + sum(this.positionsOn(dex, false), equityOf))
    );
  }

  /** Leaves in the DEXs of a unified account only what its open positions have cost, and the rest in the one balance. */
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

/** What an isolated position would leave. */
export const equityOf = (position: Position): bigint => position.cash + worthOf(position);

export const marginOf = ({ market, size, leverage }: Position): bigint => divideUp(market.worth(size), leverage);

/** Half of what the market's highest leverage asks. */
export const maintenanceOf = ({ market, size }: Position): bigint =>
  divideUp(market.worth(size), 2n * market.maxLeverage);

export const profitOf = (position: Position): bigint =>
  worthOf(position) - (position.size > 0n ? position.entry : -position.entry);

const MORE_DECIMALS = 10_000n;

/** Where the position is liquidated, with four more decimals than a price has; nothing where no price does it. */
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
