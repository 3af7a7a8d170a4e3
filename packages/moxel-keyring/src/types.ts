import type { Messenger } from '@nembra/controller-host';
import type { MoxelControllerActions } from '@nembra/moxel-utils';
import type { KeyringAccount } from '@nembra/primitives';

/** What the wallet has to remember of an account that it has asked for, or that a Moxel offers. */
export type InternalOptions = {
  /** Whether the user is asked before the account is added. */
  displayConfirmation?: boolean;
  /** Whether the user may choose its name. */
  displayAccountNameSuggestion?: boolean;
};

/** What the keyrings ask of their owner. */
export type MoxelKeyringCallbacks = {
  /**
   * Calls `decide` with the owner's decision. Only after an acceptance does `created` settle: with the account's id once it
   * is in the vault.
   */
  addAccount(offer: {
    address: string;
    moxelId: string;
    decide: (isAccepted: boolean) => void;
    created: Promise<string>;
    accountNameSuggestion: string;
    options: InternalOptions;
  }): Promise<void>;
  removeAccount(request: {
    address: string;
    moxelId: string;
    /** Resolves when the change is in the vault. */
    decide: (isAccepted: boolean) => Promise<void>;
  }): Promise<void>;
  /** Resolves when the keyrings are in the vault. */
  saveState(): Promise<void>;
  /** Either text may be empty. */
  redirectUser(redirect: { moxelId: string; url: string; message: string }): Promise<void>;
  /** Fails with the reason why not. */
  assertAccountCanBeUsed(account: KeyringAccount): Promise<void>;
  /** An account has joined, or has gone again. */
  onRegister?(accountId: string): void;
  onUnregister?(accountId: string): void;
  /** Runs changes one after the other, also those of several keyrings. */
  withLock?<Result>(change: () => Promise<Result>): Promise<Result>;
};

/** What the keyring of several Moxels asks of its owner. It looks at new accounts itself. */
export type MultiMoxelKeyringCallbacks = Pick<
  MoxelKeyringCallbacks,
  'addAccount' | 'removeAccount' | 'saveState' | 'redirectUser'
> & {
  /** Whether any keyring of the wallet has this address. */
  addressExists(address: string): Promise<boolean>;
};

export type MoxelKeyringMessenger = Messenger<
  'MoxelKeyring',
  Extract<
    MoxelControllerActions,
    {
      type: 'MoxelController:handleRequest' | 'MoxelController:getMoxel' | 'MoxelController:isMinimumPlatformVersion';
    }
  >
>;
