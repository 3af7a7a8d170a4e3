import type { Hex } from '@nembra/primitives';
import type { PerpsWallet } from '../hyperliquid/HyperLiquidWalletService';
import { getSelectedEvmAccount, type PerpsHost } from './host';

/** The wallet as a provider sees it. Once the provider has been left, nobody is selected for it: it begins nothing more. */
export function createPerpsWallet(host: Pick<PerpsHost, 'messenger'>, lease: { isOver: boolean }): PerpsWallet {
  const { messenger } = host;
  return {
    getSelectedAccount() {
      const account = lease.isOver ? undefined : getSelectedEvmAccount(host);
      return account && { address: account.address, isHardware: /hardware/i.test(account.metadata.keyring.type) };
    },
    isUnlocked: () => messenger.call('KeyringController:getState').isUnlocked,
    async signTypedData(address, data) {
      return (await messenger.call('KeyringController:signTypedMessage', { from: address, data }, 'V4')) as Hex;
    },
  };
}
