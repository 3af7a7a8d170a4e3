import { type InternalAccount, toEvmCaipChainId } from '@nembra/primitives';
import { removeAccountsFromPermissions, removeChainFromPermissions } from '~/core/Permissions';
import type { Engine } from '../Engine';

type Accounts = Record<string, InternalAccount>;

/** Removes accounts and networks that leave the wallet from every site's permissions. */
export function followPermissions({ controllerMessenger }: Engine): void {
  controllerMessenger.subscribe(
    'AccountsController:stateChange',
    (accounts: Accounts, previous) => {
      const kept = new Set(Object.values(accounts).map(({ address }) => address));
      const removed = Object.values(previous ?? {}).flatMap(({ address }) => (kept.has(address) ? [] : address));
      if (removed.length > 0) removeAccountsFromPermissions(removed);
    },
    ({ internalAccounts }) => internalAccounts.accounts,
  );
  controllerMessenger.subscribe('NetworkController:networkRemoved', ({ chainId }) =>
    removeChainFromPermissions(toEvmCaipChainId(chainId)),
  );
}
