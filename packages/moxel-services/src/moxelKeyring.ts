import { KeyringType, type KeyringV2 } from '@nembra/keyring-controller';
import type { MoxelJsonRpcRequest } from '@nembra/moxel-utils';
import type { Json } from '@nembra/primitives';

/** The part of a Moxel's keyring that the services use. */
export type MoxelKeyring = KeyringV2 & {
  moxelId: string;
  hasAccount(accountId: string): boolean;
  /** Does not call the Moxel. */
  removeAccount(accountId: string): void;
  /** Set for a Moxel without capabilities, which uses the older protocol. */
  v1?: {
    handleKeyringMoxelMessage(message: MoxelJsonRpcRequest): Promise<Json>;
    setSelectedAccounts(accountIds: string[]): Promise<void>;
  };
};

export function isMoxelKeyring(keyring: KeyringV2): keyring is MoxelKeyring {
  return keyring.type === KeyringType.Moxel;
}
