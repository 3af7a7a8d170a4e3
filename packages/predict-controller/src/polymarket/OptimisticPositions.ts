/*
 * Keeps, per owner address, the changes that an order or a claim should have made, and lays them
 * over the positions that the venue lists. An order is first turned into an expected size and,
 * where possible, a full position; `note` stores that, and `apply` merges it into each later list.
 * An update ends when the venue's size has caught up, when its time is over, or when it is cleared
 * or replaced. The state lives in memory only.
 */
import { isYoungerThan } from '@nembra/controller-host';
import { type OrderPreview, type PredictPositionRecord, PredictPositionStatus, Side } from '../types/account';
import { DUST_SHARES } from './accountData';
import { log } from './platform';

export enum OptimisticUpdateType {
  CREATE = 'create',
  UPDATE = 'update',
  REMOVE = 'remove',
}

/** A change of a position that the venue does not list yet. */
export type OptimisticPositionUpdate = {
  type: OptimisticUpdateType;
  outcomeTokenId: string;
  marketId: string;
  timestamp: number;
  /**
   * The number of shares after the order; `apply` compares the venue's size with it.
   */
  expectedSize: number;
  /** True after a sale: the venue's size has to fall to `expectedSize`, not rise to it. */
  isSale?: boolean;
  positionId?: string;
  /**
   * Absent for removals, and for orders whose position could not be described; such an order
   * changes nothing in the list.
   */
  optimisticPosition?: PredictPositionRecord;
};

export type PositionFilter = { claimable?: boolean; marketId?: string; outcomeId?: string };

const LIFE_MS = 60_000;
/**
 * Allows for rounding when sizes in shares are compared.
 */
const TOLERANCE = 1e-6;

/** Shows what was just bought, sold or claimed until the venue lists it. */
export class OptimisticPositions {
  /**
   * Outer key: the address in lower case. Inner key: the outcome token, so a token has at most one
   * pending update.
   */
  readonly #updates = new Map<string, Map<string, OptimisticPositionUpdate>>();

  note(address: string, update: Omit<OptimisticPositionUpdate, 'timestamp'>): void {
    const key = address.toLowerCase();
    const entries = this.#updates.get(key) ?? new Map<string, OptimisticPositionUpdate>();
    this.#updates.set(key, entries);
    // Deleted first, so that the newest entry is the last one.
    entries.delete(update.outcomeTokenId);
    // Replaces any earlier update of the same token and starts its time anew.
    entries.set(update.outcomeTokenId, { ...update, timestamp: Date.now() });
  }

  clear(address: string, outcomeTokenId: string): void {
    this.#updates.get(address.toLowerCase())?.delete(outcomeTokenId);
  }

  forgetAll(): void {
    this.#updates.clear();
  }

  /**
   * Returns the given array itself when nothing is noted, otherwise a changed copy. Reading also
   * tidies up: updates that have expired or been confirmed are deleted on the way.
   */
  apply({
    address,
    positions,
    ...filter
  }: PositionFilter & { address: string; positions: PredictPositionRecord[] }): PredictPositionRecord[] {
    const entries = this.#updates.get(address.toLowerCase());
    if (!entries?.size) return positions;
    let shown = [...positions];
    for (const entry of [...entries.values()]) {
      const { outcomeTokenId, type, optimisticPosition, expectedSize } = entry;
      const age = Date.now() - entry.timestamp;
      // Checked before the type, because this is the only way in which `apply` ends a removal.
      if (!isYoungerThan(LIFE_MS + 1, entry.timestamp)) {
        log('PolymarketProvider: Removing optimistic update due to timeout', { outcomeTokenId, age });
        entries.delete(outcomeTokenId);
        continue;
      }
      // A removal is not compared with the venue's list. It hides the position even while the
      // venue still lists it.
      if (type === OptimisticUpdateType.REMOVE) {
        shown = shown.filter((position) => position.outcomeTokenId !== outcomeTokenId);
        continue;
      }
      const index = shown.findIndex((position) => position.outcomeTokenId === outcomeTokenId);
      const known = shown[index];
      // From here on the venue's own figures are shown again.
      if (known && isApiPositionUpdated(known, entry)) {
        const sizes = { apiSize: known.size, expectedSize };
        log('PolymarketProvider: API position updated, removing optimistic update', { outcomeTokenId, ...sizes });
        entries.delete(outcomeTokenId);
        continue;
      }
      // Optimistic positions are not claimable, so a request for claimable ones leaves them out.
      if (!optimisticPosition || filter.claimable || !matches(entry, filter)) continue;
      // Replacing in place keeps the order of the list; a position that is not in it goes to the
      // end.
      if (known) shown[index] = optimisticPosition;
      else shown.push(optimisticPosition);
    }
    if (entries.size === 0) this.#updates.delete(address.toLowerCase());
    return shown;
  }
}

/**
 * An outcome filter takes precedence, and the market is then not looked at.
 */
function matches({ optimisticPosition, marketId }: OptimisticPositionUpdate, filter: PositionFilter): boolean {
  if (filter.outcomeId !== undefined) return optimisticPosition?.outcomeId === filter.outcomeId;
  return filter.marketId === undefined || marketId === filter.marketId;
}

/**
 * After selling 4 of 10 shares the expected size is 6, so a listed 10 is still old and a listed 6
 * confirms the sale. After buying 5 more the expected size is 15, and 10 is still old.
 */
export function isApiPositionUpdated(
  { size }: PredictPositionRecord,
  { expectedSize, isSale }: OptimisticPositionUpdate,
): boolean {
  return isSale ? size <= expectedSize + TOLERANCE : size >= expectedSize - TOLERANCE;
}

/** The texts with which a position is shown that the venue does not list yet. */
export type PositionNames = Pick<PredictPositionRecord, 'title' | 'outcome' | 'outcomeIndex' | 'icon' | 'endDate'>;

/** Computes a position after an order. `spentAmount` and `receivedAmount` are those of the order. */
export function createOrUpdateOptimisticPosition({
  preview,
  spentAmount,
  receivedAmount,
  existing,
  names,
}: {
  preview: OrderPreview;
  spentAmount: number;
  receivedAmount: number;
  existing?: PredictPositionRecord;
  names?: PositionNames;
}): Omit<OptimisticPositionUpdate, 'timestamp'> {
  const { marketId, outcomeId, outcomeTokenId, negRisk, side, sharePrice } = preview;
  const isSale = side === Side.SELL;
  const [before, paid] = [existing?.size ?? 0, existing?.initialValue ?? 0];
  // The amounts change their meaning with the side: a sale spends shares, a purchase spends money
  // and receives shares. A sale cannot take the size below zero.
  const size = isSale ? Math.max(before - spentAmount, 0) : before + receivedAmount;
  const shared = { outcomeTokenId, marketId, expectedSize: size };
  // What is left after such a sale is too small to show, so the position is hidden altogether.
  if (isSale && size < DUST_SHARES) {
    return {
      ...shared,
      type: OptimisticUpdateType.REMOVE,
      expectedSize: 0,
      positionId: existing?.id ?? outcomeTokenId,
    };
  }
  const type = existing ? OptimisticUpdateType.UPDATE : OptimisticUpdateType.CREATE;
  const described = existing ?? names;
  // Without an existing position or names there is nothing to display, but the expected size is
  // still noted.
  if (!described) return { ...shared, type, isSale };
  // A sale reduces the cost in proportion: 10 shares bought for 4 dollars, less 4 shares, leave 6
  // that cost 2.4, so the average price stays 0.4. Buying 5 more for 3 dollars instead makes it 7
  // dollars for 15 shares.
  const initialValue = isSale ? (paid * size) / before : paid + spentAmount;
  const price = existing?.price || sharePrice;
  const currentValue = size * price;
  const cashPnl = currentValue - initialValue;
  // The order of the fields matters. An existing position overrides the id and realized profit
  // written before `described`, while the fields after it override the old figures.
  return {
    ...shared,
    type,
    isSale,
    optimisticPosition: {
      id: outcomeTokenId,
      providerId: 'polymarket',
      marketId,
      outcomeId,
      outcomeTokenId,
      negRisk,
      realizedPnl: 0,
      ...described,
      status: PredictPositionStatus.OPEN,
      claimable: false,
      amount: size,
      size,
      price,
      currentValue,
      initialValue,
      avgPrice: initialValue / size,
      cashPnl,
      percentPnl: initialValue > 0 ? (cashPnl / initialValue) * 100 : 0,
      optimistic: true,
    },
  };
}
