import { areAddressesEqual } from '@nembra/primitives';
import { log } from '../log';
import type { AssetsControllerMessenger } from '../messenger';
import { getAssetType } from '../NativeAssets';
import { type BalancePush, processAccountActivityBalanceUpdates } from '../pushedBalances';
import type { OnAssetsUpdate } from './AbstractDataSource';

/**
 * Passes on pushed balances of the selected accounts. Use it only if the host does not pass pushes to the controller
 * itself, or each push would be applied twice.
 */
export class AccountActivityDataSource {
  readonly #messenger: AssetsControllerMessenger;
  readonly #onAssetsUpdate: OnAssetsUpdate;

  constructor({ messenger, onAssetsUpdate }: { messenger: AssetsControllerMessenger; onAssetsUpdate: OnAssetsUpdate }) {
    this.#messenger = messenger;
    this.#onAssetsUpdate = onAssetsUpdate;
    messenger.subscribe('AccountActivityService:balanceUpdated', this.#handlePush);
  }

  destroy(): void {
    this.#messenger.unsubscribe('AccountActivityService:balanceUpdated', this.#handlePush);
  }

  readonly #handlePush = ({ address, chain, updates }: BalancePush): void => {
    try {
      if (!address || !chain || !updates?.length) return;
      const group = this.#messenger.call('AccountTreeController:getAccountsFromSelectedAccountGroup');
      const accounts = group.length > 0 ? group : [this.#messenger.call('AccountsController:getSelectedAccount')];
      const account = accounts.find((candidate) => areAddressesEqual(candidate?.address, address));
      const update = account && processAccountActivityBalanceUpdates(updates, account.id, getAssetType);
      if (!account || !update?.assetsBalance) return;
      this.#onAssetsUpdate(update, {
        accountsWithSupportedChains: [{ account, supportedChains: [chain] }],
        chainIds: [chain],
        dataTypes: ['balance', 'metadata'],
      }).catch((error) => log('Failed to report balance update', { error }));
    } catch (error) {
      log('Error handling balance update', { error });
    }
  };
}
