import { type KeyringMetadata, KeyringType, KeyringTypes } from '@nembra/keyring-controller';
import { QrKeyringV2 } from '@nembra/qr-keyring';
import { EngineHolder } from '~/core/Engine/holder';

type QrKeyringOperation<Result> = (selected: { keyring: QrKeyringV2; metadata: KeyringMetadata }) => Promise<Result>;

/** Runs an operation with the QR keyring, which is created at the first use. */
export async function withQrKeyring<Result>(operation: QrKeyringOperation<Result>): Promise<Result> {
  const { KeyringController } = EngineHolder.context;
  await KeyringController.withController(async ({ keyrings, addNewKeyring }) => {
    if (!keyrings.some(({ keyring }) => keyring.type === KeyringTypes.qr)) await addNewKeyring(KeyringTypes.qr);
  });
  return KeyringController.withKeyringV2({ type: KeyringType.Qr }, ({ keyring, metadata }) => {
    if (!(keyring instanceof QrKeyringV2)) throw new Error('Expected QrKeyring');
    return operation({ keyring, metadata });
  });
}

/** Removes the device and all its accounts from the wallet. */
export function forgetQrDevice(): Promise<void> {
  return withQrKeyring(async ({ keyring }) => keyring.forgetDevice());
}
