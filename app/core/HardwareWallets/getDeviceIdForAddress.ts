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

/** The kind of device on which the keys of such a keyring lie; nothing when the wallet holds them itself. */
export function getWalletTypeOfKeyring(keyringType: string): HardwareWalletType | undefined {
  return Object.hasOwn(WALLET_TYPES, keyringType) ? WALLET_TYPES[keyringType] : undefined;
}

/** The device that holds an account. Nothing while the keyring knows none, and for kinds that have no connection. */
export async function getDeviceIdForAddress(address: string): Promise<string | undefined> {
  const keyring: Keyring & { deviceId?: unknown } =
    await EngineHolder.context.KeyringController.getKeyringForAccount(address);
  return typeof keyring.deviceId === 'string' && keyring.deviceId ? keyring.deviceId : undefined;
}
