import { HardwareWalletType } from '@nembra/hardware-wallet-sdk';
import { type Keyring, KeyringTypes } from '@nembra/keyring-controller';
import { EngineHolder } from '~/core/Engine/holder';

const WALLET_TYPES: Readonly<Record<string, HardwareWalletType>> = {
  [KeyringTypes.ledger]: HardwareWalletType.Ledger,
  [KeyringTypes.qr]: HardwareWalletType.Qr,
  [KeyringTypes.oneKey]: HardwareWalletType.OneKey,
  [KeyringTypes.trezor]: HardwareWalletType.Trezor,
  [KeyringTypes.lattice]: HardwareWalletType.Lattice,
};

/** Returns the kind of device that holds the keys of such a keyring. Undefined if the wallet holds them itself. */
export function getWalletTypeOfKeyring(keyringType: string): HardwareWalletType | undefined {
  return Object.hasOwn(WALLET_TYPES, keyringType) ? WALLET_TYPES[keyringType] : undefined;
}

/**
 * Returns the id of the device that holds an account. Undefined if the keyring knows none, and for kinds of devices
 * without a connection.
 */
export async function getDeviceIdForAddress(address: string): Promise<string | undefined> {
  const keyring: Keyring & { deviceId?: unknown } =
    await EngineHolder.context.KeyringController.getKeyringForAccount(address);
  return typeof keyring.deviceId === 'string' && keyring.deviceId ? keyring.deviceId : undefined;
}
