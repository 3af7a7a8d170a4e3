import { resemblesAddress } from '@nembra/primitives';
import { readActivityPush } from './activityPush';
import type { AccountActivityServiceMessenger, ChannelSubscription, TraceFunction } from './types';

const CHANNEL_PREFIX = 'account-activity.v1.eip155:0:';

/** Publishes payments of the selected accounts as soon as the gateway reports them. */
export class AccountActivityService {
  readonly name = 'AccountActivityService';
  readonly #messenger: AccountActivityServiceMessenger;
  readonly #traceFn: TraceFunction | undefined;
  /** The subscriptions, by address. */
  readonly #followed = new Map<string, ChannelSubscription>();
  /** The block of the newest published balance, by account and asset. */
  readonly #newestBlocks = new Map<string, number>();
  #isUp = false;

  constructor({ messenger, traceFn }: { messenger: AccountActivityServiceMessenger; traceFn?: TraceFunction }) {
    this.#messenger = messenger;
    this.#traceFn = traceFn;
    messenger.subscribe('AccountTreeController:selectedAccountGroupChange', () => {
      if (this.#isUp) this.#followSelectedAccounts();
    });
    messenger.subscribe('BackendWebSocketService:connectionStateChanged', ({ state }) => {
      const isUp = state === 'connected';
      if (isUp === this.#isUp) return;
      this.#isUp = isUp;
      // Forget the newest blocks: a reorganisation can have undone them meanwhile.
      this.#newestBlocks.clear();
      // Drop the subscriptions: another account or wallet can be selected when the next connection opens.
      if (isUp) this.#followSelectedAccounts();
      else this.#forgetAccounts();
      messenger.publish('AccountActivityService:statusChanged', { status: isUp ? 'up' : 'down' });
    });
    messenger.subscribe(
      'RemoteFeatureFlagController:stateChange',
      // Reconnect after a change of flags: they are read only when a connection opens.
      (_switch: unknown) => void messenger.call('BackendWebSocketService:forceReconnection'),
      ({ remoteFeatureFlags }) => JSON.stringify(remoteFeatureFlags?.backendWebSocketConnection),
    );
  }

  destroy(): void {
    this.#forgetAccounts();
  }

  #forgetAccounts(): void {
    for (const subscription of this.#followed.values()) subscription.unsubscribe();
    this.#followed.clear();
  }

  #followSelectedAccounts(): void {
    const addresses = this.#messenger
      .call('AccountTreeController:getAccountsFromSelectedAccountGroup')
      .map((account) => account.address.toLowerCase())
      .filter((address) => resemblesAddress(address))
      .map(String);
    for (const [address, subscription] of this.#followed) {
      if (addresses.includes(address)) continue;
      subscription.unsubscribe();
      this.#followed.delete(address);
    }
    for (const address of addresses) {
      if (this.#followed.has(address)) continue;
      const channels = [`${CHANNEL_PREFIX}${address}`];
      const callback = ({ data }: { data: unknown }) => this.#take(data, address);
      this.#followed.set(address, this.#messenger.call('BackendWebSocketService:subscribe', { channels, callback }));
    }
  }

  #take(data: unknown, address: string): void {
    const push = readActivityPush(data, address);
    if (!push) return;
    const { chain, block, hash } = push;
    const updates = push.updates.flatMap(({ assetId, entry }) => {
      const key = `${address} ${assetId}`;
      // Ignore an outdated push: it would overwrite the balance after a newer payment.
      if ((this.#newestBlocks.get(key) ?? 0) > block) return [];
      this.#newestBlocks.set(key, block);
      return entry;
    });
    void this.#traceFn?.({ name: 'Account Activity Push', data: { chain, updates: updates.length } }, () => {
      this.#messenger.publish('AccountActivityService:transactionUpdated', { chain, hash });
      // Publish this even if all updates were outdated: the earlier block can have been wrong, and listeners then
      // read the balance again.
      if (push.updates.length > 0) {
        this.#messenger.publish('AccountActivityService:balanceUpdated', { address, chain, updates });
      }
    });
  }
}
