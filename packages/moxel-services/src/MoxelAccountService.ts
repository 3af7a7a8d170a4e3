/*
 * Links the keyrings of Moxels that keep accounts to the keyring, account tree and Moxel
 * controllers through one messenger. Messages from a Moxel come in through a single handler, which
 * filters updates down to the Moxel's own accounts and permitted chains and publishes them as
 * events, and hands other messages to the keyring. Readiness checks start a Moxel and give it a
 * keyring if it has none. Subscriptions from the constructor pass on the selected accounts and
 * drop those of an uninstalled Moxel. No keyring is held in a field, so lookups by Moxel id start
 * afresh.
 */
import type { AccountBalancesUpdate } from '@nembra/accounts-controller';
import {
  isKeyringNotFoundError,
  type KeyringCapabilities,
  KeyringType,
  KeyringV1Adapter,
  type KeyringV2,
} from '@nembra/keyring-controller';
import {
  AccountAssetListUpdatedEventStruct,
  AccountBalancesUpdatedEventStruct,
  AccountTransactionsUpdatedEventStruct,
  assertStruct,
  KeyringEvent,
  KeyringRpcMethod,
} from '@nembra/keyring-records';
import {
  getChainIdsCaveat,
  HandlerType,
  logError,
  type MoxelAccountServiceMethods,
  MoxelEndowments,
  type MoxelJsonRpcRequest,
} from '@nembra/moxel-utils';
import { NotReadyError } from '@nembra/multichain-account-service';
import { type CaipAssetType, getChainIdOfAsset, type Json, ORIGIN_NEMBRA, rpcErrors } from '@nembra/primitives';
import { MoxelPlatformWatcher, type MoxelPlatformWatcherConfig } from './MoxelPlatformWatcher';
import { isMoxelKeyring, type MoxelKeyring } from './moxelKeyring';
import type { MoxelAccountServiceMessenger } from './types';

/** Whether the message is about existing accounts. */
const isUpdate = (method: string): boolean =>
  [
    KeyringEvent.AccountBalancesUpdated,
    KeyringEvent.AccountAssetListUpdated,
    KeyringEvent.AccountTransactionsUpdated,
  ].some((update) => update === method);

/** Connects the Moxels that keep accounts with the rest of the wallet. */
export class MoxelAccountService implements MoxelAccountServiceMethods {
  readonly name = 'MoxelAccountService';
  readonly #messenger: MoxelAccountServiceMessenger;
  readonly #watcher: MoxelPlatformWatcher;

  constructor({
    messenger,
    config,
  }: {
    messenger: MoxelAccountServiceMessenger;
    config: { moxelPlatformWatcher: MoxelPlatformWatcherConfig };
  }) {
    this.#messenger = messenger;
    this.#watcher = new MoxelPlatformWatcher(messenger, config.moxelPlatformWatcher);
    messenger.registerMethodActionHandlers(this, ['ensureReady', 'getCapabilities', 'handleKeyringMoxelMessage']);
    // Both events need the same work: a selection that changes while the wallet is locked is
    // skipped, and the unlock makes up for it.
    const tellSelected = () => this.#tellSelectedAccounts();
    messenger.subscribe('AccountTreeController:selectedAccountGroupChange', tellSelected);
    messenger.subscribe('KeyringController:unlock', tellSelected);
    messenger.subscribe('MoxelController:moxelUninstalled', ({ id }) => this.#dropAccountsOf(id));
  }

  /**
   * Resolves once the Moxel can run, the platform is ready, the wallet is unlocked and a keyring
   * exists. A condition that is not met rejects with NotReadyError, while errors from the Moxel
   * itself pass through unchanged.
   */
  async ensureReady(moxelId: string): Promise<void> {
    // Check this first: a missing Moxel must fail at once, even while the wallet is still being created.
    this.#checkRunnable(moxelId);
    await this.#watcher.ensureCanUsePlatform();
    // The wait above can last as long as onboarding does, so the Moxel may have stopped being
    // runnable in the meantime.
    this.#checkRunnable(moxelId);
    if (!this.#isUnlocked()) throw new NotReadyError('The wallet is locked.');
    // Start the Moxel now, because a cold start takes longer than later account requests wait.
    const request = { method: KeyringRpcMethod.ListAccounts };
    const handler = HandlerType.OnKeyringRequest;
    // The returned list is ignored. If the call fails, the method rejects here and no keyring is
    // created.
    await this.#messenger.call('MoxelController:handleRequest', { moxelId, origin: ORIGIN_NEMBRA, handler, request });
    if (!(await this.#findKeyring(moxelId))) await this.#createKeyring(moxelId);
  }

  async getCapabilities(moxelId: string): Promise<KeyringCapabilities | undefined> {
    return (await this.#findKeyring(moxelId))?.capabilities;
  }

  /**
   * Account updates are filtered, published and answered with null. Other methods are answered by
   * the keyring, and only the creation of an account may make that keyring first.
   */
  async handleKeyringMoxelMessage(moxelId: string, message: MoxelJsonRpcRequest): Promise<Json> {
    const { method, params } = message;
    // After the unlock the accounts are fetched again. An error here could make a Moxel stop its other work.
    if (!this.#isUnlocked() && isUpdate(method)) return null;
    const keyring = await this.#findKeyring(moxelId);
    // Keeps the entries whose key is an account in this Moxel's keyring, so that a Moxel cannot
    // report on the accounts of another. With accounts a and b reported and only a in the keyring,
    // a remains. Without a keyring nothing remains.
    const own = <Value>(record: Record<string, Value>) =>
      Object.fromEntries(Object.entries(record).filter(([id]) => keyring?.hasAccount(id)));
    const chains = this.#getChains(moxelId);
    // A Moxel without the assets permission has an empty chain list, so none of its assets pass.
    const isOnItsChains = (assetId: CaipAssetType) => chains.includes(getChainIdOfAsset(assetId));
    switch (method) {
      case KeyringEvent.AccountBalancesUpdated: {
        const event: unknown = { method, params };
        // The event is typed as unknown until this check narrows it. A malformed message throws
        // here, before anything is published.
        assertStruct(event, AccountBalancesUpdatedEventStruct);
        // Filters twice: first the accounts, then the assets of each account. An account whose
        // assets are all on other chains stays in the event with an empty object.
        const balances = mapValues(own(event.params.balances) as AccountBalancesUpdate['balances'], (assets) =>
          Object.fromEntries(Object.entries(assets).filter(([assetId]) => isOnItsChains(assetId as CaipAssetType))),
        );
        this.#messenger.publish('MoxelAccountService:accountBalancesUpdated', { balances });
        return null;
      }
      case KeyringEvent.AccountAssetListUpdated: {
        const event: unknown = { method, params };
        assertStruct(event, AccountAssetListUpdatedEventStruct);
        const assets = mapValues(own(event.params.assets), ({ added, removed }) => ({
          added: added.filter(isOnItsChains),
          removed: removed.filter(isOnItsChains),
        }));
        this.#messenger.publish('MoxelAccountService:accountAssetListUpdated', { assets });
        return null;
      }
      case KeyringEvent.AccountTransactionsUpdated: {
        const event: unknown = { method, params };
        assertStruct(event, AccountTransactionsUpdatedEventStruct);
        // Transactions carry their chain directly, so it is compared with the permitted chains
        // without going through an asset id.
        const transactions = mapValues(own(event.params.transactions), (list) =>
          list.filter(({ chain }) => chains.includes(`${chain}`)),
        );
        this.#messenger.publish('MoxelAccountService:accountTransactionsUpdated', { transactions });
        return null;
      }
      case KeyringEvent.AccountCreated:
        // A Moxel may announce an account before ensureReady has made its keyring, so a missing
        // one is created on demand.
        return this.#hand(keyring ?? (await this.#createKeyring(moxelId)), message);
      default:
        return this.#hand(keyring, message);
    }
  }

  #checkRunnable(moxelId: string): void {
    const moxels = this.#messenger.call('MoxelController:getRunnableMoxels');
    if (!moxels.some(({ id }) => id === moxelId)) throw new NotReadyError(`The Moxel "${moxelId}" is not available.`);
  }

  /**
   * Gets the keyring through a side effect of the filter, which stores the match in `found`. The
   * operation passed along does nothing.
   */
  async #findKeyring(moxelId: string): Promise<MoxelKeyring | undefined> {
    let found: MoxelKeyring | undefined;
    const filter = (keyring: KeyringV2) => {
      if (isMoxelKeyring(keyring) && keyring.moxelId === moxelId) found = keyring;
      return found !== undefined;
    };
    // Do not use the keyrings' lock: the Moxel may be part of an operation that holds it.
    await this.#messenger
      .call('KeyringController:withKeyringV2Unsafe', { filter }, async () => undefined)
      .catch((error) => {
        // Having no keyring is a normal result and becomes undefined. Other errors must reach the
        // caller, or a failure would look like a missing keyring and lead to a new one.
        if (!isKeyringNotFoundError(error)) throw error;
      });
    return found;
  }

  /**
   * Can be called again for the same Moxel without adding a second keyring. The final lookup gives
   * every caller the stored keyring, even when another call created it.
   */
  async #createKeyring(moxelId: string): Promise<MoxelKeyring | undefined> {
    await this.#messenger.call('KeyringController:withController', async ({ addNewKeyring }) => {
      // Another call may have created the keyring while this one waited.
      if (!(await this.#findKeyring(moxelId))) await addNewKeyring(KeyringType.Moxel, { moxelId, accounts: {} });
    });
    return this.#findKeyring(moxelId);
  }

  /** The Moxel was removed together with its keys, and cannot be called any more. */
  async #dropAccountsOf(moxelId: string): Promise<void> {
    if (!(await this.#findKeyring(moxelId))) return;
    await this.#messenger.call('KeyringController:withController', async ({ keyrings }) => {
      for (const { keyring } of keyrings) {
        // A Moxel keyring can sit inside an adapter here, and the type check and the Moxel id
        // apply to the inner object, so it is unwrapped first.
        const inner = keyring instanceof KeyringV1Adapter ? keyring.unwrap() : undefined;
        if (!inner || !isMoxelKeyring(inner) || inner.moxelId !== moxelId) continue;
        for (const { id } of await inner.getAccounts()) inner.removeAccount(id);
      }
    });
  }

  #isUnlocked(): boolean {
    return this.#messenger.call('KeyringController:getState').isUnlocked;
  }

  /** The chains whose assets the Moxel may report. */
  #getChains(moxelId: string): string[] {
    const permissions = this.#messenger.call('PermissionController:getPermissions', moxelId);
    return getChainIdsCaveat(permissions?.[MoxelEndowments.Assets]) ?? [];
  }

  /**
   * A missing keyring and a keyring without a `v1` part are refused with the same error.
   */
  async #hand(keyring: MoxelKeyring | undefined, message: MoxelJsonRpcRequest): Promise<Json> {
    if (!keyring?.v1) throw rpcErrors.methodNotSupported(`Method not supported: ${message.method}`);
    return keyring.v1.handleKeyringMoxelMessage(message);
  }

  /** Moxels with the older protocol need to know which of their accounts the user has selected. */
  async #tellSelectedAccounts(): Promise<void> {
    const { isUnlocked, keyrings } = this.#messenger.call('KeyringController:getState');
    if (!isUnlocked) return;
    const groupId = this.#messenger.call('AccountTreeController:getSelectedAccountGroup');
    // Without a selected group, or without an object for its id, the list is empty. The keyrings
    // are still told, so that they do not keep an outdated selection.
    const { accounts = [] } =
      (groupId && this.#messenger.call('AccountTreeController:getAccountGroupObject', groupId)) || {};
    for (const { type, metadata } of keyrings) {
      if (type !== KeyringType.Moxel) continue;
      // Errors are caught for each keyring, so that one failing Moxel does not keep the following
      // ones from being told.
      await this.#messenger
        .call('KeyringController:withKeyringV2Unsafe', { id: metadata.id }, async ({ keyring }) => {
          if (!isMoxelKeyring(keyring)) return;
          // Each Moxel learns only of its own accounts. If a, b and c are selected and the keyring
          // has b, it receives just b.
          await keyring.v1?.setSelectedAccounts(accounts.filter((id) => keyring.hasAccount(id)));
        })
        .catch((error) => logError('A Moxel could not be told of the selected accounts.', error));
    }
  }
}

function mapValues<Value, Result>(record: Record<string, Value>, change: (value: Value) => Result) {
  return Object.fromEntries(Object.entries(record).map(([key, value]) => [key, change(value)]));
}
