import type { PerpsController, PerpsUserData } from '@nembra/perps-controller';
import { isSameAddress } from '@nembra/primitives';
import { DevLogger } from '~/util/logger';
import { StreamChannel } from './StreamChannel';
import { getAccountScope } from './scopes';

export type PublishOptions = {
  /** For a value of the user's own making, which must be seen at once. */
  isOptimistic?: boolean;
};

export type FeedParams<Value> = { accountId: string; callback(value: Value): void };

/**
 * What the exchange tells of one account. Null means that nothing is known, which is not the same as an empty list. Nobody
 * is told of another account than the selected one, however late an answer comes.
 */
export abstract class AccountDataChannel<Value> extends StreamChannel<Value | null> {
  /** Whose feed is open. */
  accountAddress: string | undefined;
  /** Whose data is held. */
  cacheAccountAddress: string | undefined;
  #endPrewarm: (() => void) | undefined;
  #cached: { scope: string; value: Value } | undefined;

  protected abstract follow(controller: PerpsController, params: FeedParams<Value>): () => void;
  /** Its part of what is kept over a restart. */
  protected pick(_data: PerpsUserData): Value | null {
    return null;
  }

  /** Called with every live value before the subscribers are. */
  protected noteDelivery(_value: Value): void {}
  /** Called when the feed still tells of an account that has been left. */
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

  /** Says whose data comes next. That of anybody else is forgotten. */
  setAccountContext(address: string | undefined): void {
    const isSame = address && this.cacheAccountAddress && isSameAddress(address, this.cacheAccountAddress);
    if (this.cacheAccountAddress && !isSame) this.emptyCache();
    this.accountAddress = address;
  }

  /** Lays down what was read elsewhere, without telling anybody. */
  seedCache(value: Value): void {
    const scope = getAccountScope(this.ports);
    if (!scope) return;
    this.#cached = { scope, value };
    this.cacheAccountAddress = this.ports.getAddress();
  }

  /** Tells everybody of a value that did not come over the feed. */
  publish(value: Value, { isOptimistic = false }: PublishOptions = {}): void {
    this.notifySubscribers(value, isOptimistic ? 'optimistic' : 'fresh');
  }

  override disconnect(): void {
    super.disconnect();
    this.accountAddress = undefined;
  }

  /** What changed during the pause is told now: the next change may be far away. */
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

  /** Before the exchange has said anything, how things stood when the wallet was last open. */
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

  /** Opens the feed before any screen asks for it. The function that it returns lets it go. */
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
