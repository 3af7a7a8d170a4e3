import type { PerpsController, PerpsUserData } from '@nembra/perps-controller';
import { isSameAddress } from '@nembra/primitives';
import { DevLogger } from '~/util/logger';
import { StreamChannel } from './StreamChannel';
import { getAccountScope } from './scopes';

export type PublishOptions = {
  /** For changes that the user has just made, which must be shown at once. */
  isOptimistic?: boolean;
};

export type FeedParams<Value> = { accountId: string; callback(value: Value): void };

/**
 * Live data of the selected account. Null means unknown, unlike an empty list. Late answers for another account are
 * never passed on.
 */
export abstract class AccountDataChannel<Value> extends StreamChannel<Value | null> {
  /** The account whose feed is open. */
  accountAddress: string | undefined;
  /** The account that the cached data belongs to. */
  cacheAccountAddress: string | undefined;
  #endPrewarm: (() => void) | undefined;
  #cached: { scope: string; value: Value } | undefined;

  protected abstract follow(controller: PerpsController, params: FeedParams<Value>): () => void;
  /** Selects this channel's part of the cached user data. */
  protected pick(_data: PerpsUserData): Value | null {
    return null;
  }

  /** Called with every live value, before the subscribers. */
  protected noteDelivery(_value: Value): void {}
  /** Called when the feed still delivers data of a previously selected account. */
  protected noteForeign(_address: string): void {}

  connect(): void {
    if (this.isOpen || !this.ensureReady()) return;
    const address = this.ports.getAddress();
    const controller = this.ports.getController();
    const scope = getAccountScope(this.ports);
    if (!address || !controller || !scope) return;
    this.accountAddress = address;
    this.open(() =>
      this.follow(controller, {
        accountId: `eip155:1:${address}`,
        callback: (value) => {
          if (scope === getAccountScope(this.ports)) this.#accept(scope, value);
          else this.noteForeign(address);
        },
      }),
    );
  }

  #accept(scope: string, value: Value): void {
    this.#cached = { scope, value };
    this.cacheAccountAddress = this.ports.getAddress();
    this.noteDelivery(value);
    this.notifySubscribers(value);
    this.persist?.();
  }

  /** Sets the account of the next data, and clears the cache if it belongs to another one. */
  setAccountContext(address: string | undefined): void {
    const isSame = address && this.cacheAccountAddress && isSameAddress(address, this.cacheAccountAddress);
    if (this.cacheAccountAddress && !isSame) this.emptyCache();
    this.accountAddress = address;
  }

  /** Stores a value that was read elsewhere, without notifying subscribers. */
  seedCache(value: Value): void {
    const scope = getAccountScope(this.ports);
    if (!scope) return;
    this.#cached = { scope, value };
    this.cacheAccountAddress = this.ports.getAddress();
  }

  /** Sends subscribers a value that did not come from the feed. */
  publish(value: Value, { isOptimistic = false }: PublishOptions = {}): void {
    this.notifySubscribers(value, isOptimistic ? 'optimistic' : 'fresh');
  }

  override disconnect(): void {
    super.disconnect();
    this.accountAddress = undefined;
  }

  /** Delivers what changed during the pause, since the next change may take long. */
  override resume(): void {
    const wasPaused = this.isPaused;
    super.resume();
    const value = this.getSnapshot();
    if (wasPaused && !this.isPaused && value !== null) this.notifySubscribers(value, 'optimistic');
  }

  protected override isCurrent(): boolean {
    return this.#cached !== undefined && this.#cached.scope === getAccountScope(this.ports);
  }

  getSnapshot(): Value | null {
    return this.#cached && this.isCurrent() ? this.#cached.value : null;
  }

  /** Until the exchange answers, returns the data from the wallet's last session. */
  protected getCachedData(): Value | null {
    const snapshot = this.getSnapshot();
    if (snapshot !== null) return snapshot;
    const last = this.ports.getController()?.getCachedUserDataForActiveProvider({ skipTTL: true });
    return last ? this.pick(last) : null;
  }

  protected getClearedData(): Value | null {
    return null;
  }

  protected emptyCache(): void {
    this.#cached = undefined;
    this.cacheAccountAddress = undefined;
  }

  /** Opens the feed before a screen needs it. Returns a function that releases it. */
  prewarm(): () => void {
    if (this.#endPrewarm) DevLogger.log(`${this.name}: Already pre-warmed`);
    this.#endPrewarm ??= this.subscribe({ callback: () => {} });
    return () => {
      DevLogger.log(`${this.name}: Cleaning up prewarm subscription`);
      this.cleanupPrewarm();
    };
  }

  cleanupPrewarm(): void {
    const end = this.#endPrewarm;
    this.#endPrewarm = undefined;
    end?.();
  }

  override clearCache(): void {
    this.cleanupPrewarm();
    super.clearCache();
  }
}
