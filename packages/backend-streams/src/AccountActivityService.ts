import { resemblesAddress } from '@nembra/primitives';
import { readActivityPush } from './activityPush';
import type { AccountActivityServiceMessenger, ChannelSubscription, TraceFunction } from './types';

const CHANNEL_PREFIX = 'account-activity.v1.eip155:0:';

/** Tells of payments to and from the accounts of the selected group as soon as the gateway knows of them. */
export class AccountActivityService {
  readonly name = 'AccountActivityService';
  readonly #messenger: AccountActivityServiceMessenger;
  readonly #traceFn: TraceFunction | undefined;
  /** By address. */
  readonly #followed = new Map<string, ChannelSubscription>();
  /** The block of the newest balance that was passed on, by account and asset. */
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
      // A chain may have gone back behind the last block that was told.
      this.#newestBlocks.clear();
      // Another account, or another wallet, may be selected when the next line opens: it must not hear of these.
      if (isUp) this.#followSelectedAccounts();
      else this.#forgetAccounts();
      messenger.publish('AccountActivityService:statusChanged', { status: isUp ? 'up' : 'down' });
    });
    messenger.subscribe(
      'RemoteFeatureFlagController:stateChange',
      // Whether there may be a line is asked when one is opened.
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
      // A push that comes late would undo the payment after it.
      if ((this.#newestBlocks.get(key) ?? 0) > block) return [];
      this.#newestBlocks.set(key, block);
      return entry;
    });
    void this.#traceFn?.({ name: 'Account Activity Push', data: { chain, updates: updates.length } }, () => {
      this.#messenger.publish('AccountActivityService:transactionUpdated', { chain, hash });
      // Also when all were overtaken: the block that was told before may have been wrong, and only a read can tell.
      if (push.updates.length > 0) {
        this.#messenger.publish('AccountActivityService:balanceUpdated', { address, chain, updates });
      }
    });
  }
}
