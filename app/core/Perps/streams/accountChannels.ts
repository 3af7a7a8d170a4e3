/*
 * Connects the account streams to the controller: positions, open orders, account state, fills and
 * symbols at their cap. Each class supplies a `follow` step that subscribes at the controller and
 * returns the function that ends the subscription. Where `pick` is overridden, it takes the same
 * kind of value out of the combined user data, so both sources yield one type. Positions and
 * orders are also handed to the performance traces on delivery, and fills are reshaped before the
 * callback gets them.
 */
import type {
  PerpsAccountState,
  PerpsController,
  PerpsOrder,
  PerpsOrderFill,
  PerpsPosition,
  PerpsUserData,
} from '@nembra/perps-controller';
import { AppLogger } from '~/util/logger';
import { handlePerpsCufOrdersDelivered, handlePerpsCufPositionsDelivered } from '../traces/cufTraces';
import { AccountDataChannel, type FeedParams } from './AccountDataChannel';

const MAX_FILLS = 100;

export class PositionStreamChannel extends AccountDataChannel<PerpsPosition[]> {
  protected readonly name = 'PositionStreamChannel';

  protected override pick({ positions }: PerpsUserData): PerpsPosition[] {
    return positions;
  }

  protected follow(controller: PerpsController, params: FeedParams<PerpsPosition[]>): () => void {
    return controller.subscribeToPositions(params);
  }

  /**
   * The trace code keeps this list even while no trace runs, because the watch for an order can
   * start after the update that shows its fill.
   */
  protected override noteDelivery(positions: PerpsPosition[]): void {
    handlePerpsCufPositionsDelivered(positions);
  }
}

/** The open orders. */
export class OrderStreamChannel extends AccountDataChannel<PerpsOrder[]> {
  protected readonly name = 'OrderStreamChannel';

  protected override pick({ orders }: PerpsUserData): PerpsOrder[] {
    return orders;
  }

  protected follow(controller: PerpsController, params: FeedParams<PerpsOrder[]>): () => void {
    return controller.subscribeToOrders(params);
  }

  protected override noteDelivery(orders: PerpsOrder[]): void {
    handlePerpsCufOrdersDelivered(orders);
  }
}

export class AccountStreamChannel extends AccountDataChannel<PerpsAccountState | null> {
  protected readonly name = 'AccountStreamChannel';

  protected override pick({ accountState }: PerpsUserData): PerpsAccountState | null {
    return accountState;
  }

  protected follow(controller: PerpsController, params: FeedParams<PerpsAccountState | null>): () => void {
    return controller.subscribeToAccount(params);
  }
}

/** The latest trades, newest first. */
export class FillStreamChannel extends AccountDataChannel<PerpsOrderFill[]> {
  protected readonly name = 'FillStreamChannel';

  protected follow(controller: PerpsController, { accountId, callback }: FeedParams<PerpsOrderFill[]>): () => void {
    return controller.subscribeToOrderFills({
      accountId,
      // Sorting works on a copy, so the received array keeps its order. A later batch goes in
      // front of the known fills as it comes, without another sort.
      callback: (fills, isSnapshot) => {
        const all = isSnapshot
          ? [...fills].sort((one, other) => other.timestamp - one.timestamp)
          : [...fills, ...(this.getSnapshot() ?? [])];
        // With 100 known fills, a batch of 3 makes 103, and the last 3 drop out.
        callback(all.slice(0, MAX_FILLS));
      },
    });
  }

  /**
   * Gives an empty list, not null, while there is no snapshot.
   */
  protected override getCachedData(): PerpsOrderFill[] {
    return this.getSnapshot() ?? [];
  }

  protected override getClearedData(): PerpsOrderFill[] {
    return [];
  }
}

/** The symbols whose open interest is at its cap. */
export class OICapStreamChannel extends AccountDataChannel<string[]> {
  protected readonly name = 'OICapStreamChannel';

  protected follow(controller: PerpsController, params: FeedParams<string[]>): () => void {
    return controller.subscribeToOICaps(params);
  }

  /**
   * `expected` is the address at the moment of the report, not the one for which the feed was
   * opened.
   */
  protected override noteForeign(received: string): void {
    const extras = { expected: this.ports.getAddress(), received };
    AppLogger.error(new Error('OICapStreamChannel: Wrong account context'), { extras });
  }

  protected override getClearedData(): string[] {
    return [];
  }
}
