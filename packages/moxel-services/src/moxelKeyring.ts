import { KeyringType, type KeyringV2 } from '@nembra/keyring-controller';
import type { MoxelJsonRpcRequest } from '@nembra/moxel-utils';
import type { Json } from '@nembra/primitives';

/** What the services need of the keyring that stands for the accounts of one Moxel. */
export type MoxelKeyring = KeyringV2 & {
  moxelId: string;
  hasAccount(accountId: string): boolean;
  /** Without asking the Moxel. */
  removeAccount(accountId: string): void;
  /** Of a Moxel that names no capabilities: it speaks the older protocol. */
  v1?: {
    handleKeyringMoxelMessage(message: MoxelJsonRpcRequest): Promise<Json>;
    setSelectedAccounts(accountIds: string[]): Promise<void>;
  };
};

export function isMoxelKeyring(keyring: KeyringV2): keyring is MoxelKeyring {
  return keyring.type === KeyringType.Moxel;
}
