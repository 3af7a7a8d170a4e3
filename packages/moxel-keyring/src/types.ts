import type { Messenger } from '@nembra/controller-host';
import type { MoxelControllerActions } from '@nembra/moxel-utils';
import type { KeyringAccount } from '@nembra/primitives';

/** Options that the wallet remembers for an account that it requested, or that a Moxel offers. */
export type InternalOptions = {
  /** Whether the user has to confirm the account. */
  displayConfirmation?: boolean;
  /** Whether the user can choose the account's name. */
  displayAccountNameSuggestion?: boolean;
};

/** What the keyrings need from the app. */
export type MoxelKeyringCallbacks = {
  /**
   * Calls `decide` with the user's decision. `created` resolves only after an acceptance: with the account's id, once
   * it is in the vault.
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
    /** Resolves when the removal is stored in the vault. */
    decide: (isAccepted: boolean) => Promise<void>;
  }): Promise<void>;
  /** Resolves when the keyrings are stored in the vault. */
  saveState(): Promise<void>;
  /** Either text may be empty. */
  redirectUser(redirect: { moxelId: string; url: string; message: string }): Promise<void>;
  /** Throws with the reason if the account cannot be used. */
  assertAccountCanBeUsed(account: KeyringAccount): Promise<void>;
  /** Called when an account was added or removed. */
  onRegister?(accountId: string): void;
  onUnregister?(accountId: string): void;
  /** Runs changes one after another, even those of different keyrings. */
  withLock?<Result>(change: () => Promise<Result>): Promise<Result>;
};

/** What the keyring for several Moxels needs from the app. It checks new accounts itself. */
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
