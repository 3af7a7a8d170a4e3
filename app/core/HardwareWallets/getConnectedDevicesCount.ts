import { KeyringTypes } from '@nembra/keyring-controller';
import { EngineHolder } from '~/core/Engine/holder';

const { ledger, qr, lattice, trezor, oneKey } = KeyringTypes;

/** How many devices the wallet holds accounts of. For the statistics only: never let its failure end a flow. */
export async function getConnectedDevicesCount(): Promise<number> {
  const { KeyringController } = EngineHolder.context;
  const found = await Promise.all(
    [ledger, qr, lattice, trezor, oneKey].map(async (type) => {
      try {
        return KeyringController.getKeyringsByType(type);
      } catch {
        return [];
      }
    }),
  );
  let count = 0;
  for (const keyring of found.flat()) if ((await keyring.getAccounts()).length > 0) count += 1;
  return count;
}
