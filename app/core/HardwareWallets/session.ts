import { findKeyringOfAccount } from '@nembra/keyring-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { createAdapter } from './adapters/createAdapter';
import { getWalletTypeOfKeyring } from './getDeviceIdForAddress';
import { HardwareWalletSession } from './HardwareWalletSession';

/** The only session: the provider shows it, and every signature goes through it. */
export const hardwareWalletSession = new HardwareWalletSession({
  createAdapter: (walletType, options) => createAdapter(walletType, options),
  findWalletType: (address) => {
    const keyring = findKeyringOfAccount(EngineHolder.context.KeyringController.state.keyrings, address);
    return keyring && getWalletTypeOfKeyring(keyring.type);
  },
});

const {
  cancel,
  confirmDevice,
  ensureDeviceReady,
  hideAwaitingConfirmation,
  noteQrScannerOpened,
  rescan,
  retry,
  selectDevice,
  setPendingOperationAddress,
  showAwaitingConfirmation,
  showHardwareWalletError,
} = hardwareWalletSession;

export const hardwareWalletActions = {
  cancel,
  confirmDevice,
  ensureDeviceReady,
  hideAwaitingConfirmation,
  noteQrScannerOpened,
  rescan,
  retry,
  selectDevice,
  setPendingOperationAddress,
  showAwaitingConfirmation,
  showHardwareWalletError,
};
