import { KeyringTypes } from '@nembra/keyring-controller';
import { EngineHolder } from '~/core/Engine/holder';

const { lattice, ledger, oneKey, qr, trezor } = KeyringTypes;

/** Returns how many devices have accounts in the wallet. */
export async function getConnectedDevicesCount(): Promise<number> {
  const { KeyringController } = EngineHolder.context;
  const keyrings = [ledger, qr, lattice, trezor, oneKey].flatMap((type) => KeyringController.getKeyringsByType(type));
  const accounts = await Promise.all(keyrings.map((keyring) => keyring.getAccounts()));
  return accounts.filter(({ length }) => length > 0).length;
}
