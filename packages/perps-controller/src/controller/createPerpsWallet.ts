/*
 * Adapts the messenger to the `PerpsWallet` interface: each call asks the account tree or the
 * keyring anew, and nothing is kept between calls.
 */
import type { Hex } from '@nembra/primitives';
import type { PerpsWallet } from '../hyperliquid/HyperLiquidWalletService';
import { getSelectedEvmAccount, type PerpsHost } from './host';

/** Gives providers access to the wallet's accounts and signatures. */
export function createPerpsWallet(host: Pick<PerpsHost, 'messenger'>): PerpsWallet {
  const { messenger } = host;
  return {
    getSelectedAccount() {
      const account = getSelectedEvmAccount(host);
      // No EVM account gives undefined; the keyring type is searched for "hardware" in upper or
      // lower case.
      return account && { address: account.address, isHardware: /hardware/i.test(account.metadata.keyring.type) };
    },
    isUnlocked: () => messenger.call('KeyringController:getState').isUnlocked,
    async signTypedData(address, data) {
      return (await messenger.call('KeyringController:signTypedMessage', { from: address, data }, 'V4')) as Hex;
    },
  };
}
