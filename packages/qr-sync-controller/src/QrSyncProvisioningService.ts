import {
  type AccountGroupId,
  type AccountWalletId,
  AccountWalletType,
  toMultichainAccountGroupId,
} from '@nembra/account-tree-controller';
import { AccountImportStrategy, KeyringTypes, mnemonicPhraseToBytes } from '@nembra/keyring-controller';
import { cleanLabel, isRecord, isSameHex } from '@nembra/primitives';
import {
  QrSyncOperations,
  QrSyncProvisioningStatuses,
  QrSyncSecretTypes,
  QrSyncSurfaces,
  QrSyncTelemetrySources,
  type ReportQrSyncFailure,
} from './constants';
import type {
  QrSyncAccountGroup,
  QrSyncMnemonicMetadata,
  QrSyncPrivateKeyMetadata,
  QrSyncProvisioningMetadata,
  QrSyncSecretImport,
} from './protocol';
import type { QrSyncControllerState, QrSyncProvisioningServiceMessenger } from './types';

export type QrSyncProvisioningServiceOptions = {
  messenger: QrSyncProvisioningServiceMessenger;
  /** The secret's first address, to recognise secrets that are already in the wallet. */
  getFirstAddress(secret: QrSyncSecretImport): Promise<string>;
  /** Whether to accept a phrase if the key of its first account was imported before. */
  mayCoverImportedKeys?(): boolean;
  /** Resolves when the names are stored. */
  flush(): Promise<void>;
  reportQrSyncFailure: ReportQrSyncFailure;
};

/** The name and flags that the source sent for one account. */
type GroupMetadata = Pick<QrSyncAccountGroup, 'name' | 'pinned' | 'hidden'>;

/** Creates wallets from a received sync: first the secrets, then their accounts with names and flags. */
export class QrSyncProvisioningService {
  readonly #options: QrSyncProvisioningServiceOptions;
  #provisioning: Promise<void> | undefined;

  constructor(options: QrSyncProvisioningServiceOptions) {
    this.#options = options;
    options.messenger.registerMethodActionHandlers(this, ['importSecretsToVault']);
  }

  /**
   * Returns the indices of the phrases that were refused because one of their accounts exists here without its phrase.
   * Existing secrets are kept and recognised.
   */
  async importSecretsToVault(secrets: readonly QrSyncSecretImport[]): Promise<number[]> {
    const keys = secrets.filter(({ type }) => type !== QrSyncSecretTypes.MNEMONIC);
    const phrases = secrets.filter((secret) => !keys.includes(secret));
    // Import phrases first: a phrase is refused if its own key is already there, while a key after its phrase is
    // recognised.
    const refused = await this.#importEach(phrases);
    if (keys.length > 0) await this.#createReceivedGroups();
    return [...refused, ...(await this.#importEach(keys))];
  }

  async #importEach(secrets: readonly QrSyncSecretImport[]): Promise<number[]> {
    const refused: number[] = [];
    for (const secret of secrets) {
      try {
        await this.importSingleSecretToVault(secret);
      } catch (error) {
        if (!isRecord(error) || error.code !== 'duplicate-account') throw error;
        refused.push(secret.index);
      }
    }
    return refused;
  }

  /** Creates the phrases' accounts as far as possible now. Missing ones are created together with their names. */
  async #createReceivedGroups(): Promise<void> {
    const { provisioningMetadata } = this.#options.messenger.call('QrSyncController:getState');
    for (const entry of provisioningMetadata?.entries ?? []) {
      if (entry.type !== QrSyncSecretTypes.MNEMONIC || !entry.entropySource) continue;
      await this.createMnemonicGroups(entry.entropySource, entry.groups ?? []).catch((error) =>
        this.reportImportSecretsFailure(error, QrSyncOperations.PROVISION_FROM_METADATA),
      );
    }
  }

  /** Applies names and flags to the accounts, also after the app was killed meanwhile. */
  provisionFromMetadata(): Promise<void> {
    this.#provisioning ??= this.#provision().finally(() => {
      this.#provisioning = undefined;
    });
    return this.#provisioning;
  }

  async #provision(): Promise<void> {
    const { messenger } = this.#options;
    const { provisioningMetadata, provisioningStatus } = messenger.call('QrSyncController:getState');
    const { entries } = this.assertMetadataProvisioningPreconditions(provisioningStatus, provisioningMetadata);
    const failures: unknown[] = [];
    const attempt = async (work: () => unknown) => {
      try {
        await work();
      } catch (error) {
        failures.push(error);
      }
    };
    for (const entry of entries) {
      if (entry.type === QrSyncSecretTypes.MNEMONIC) await attempt(() => this.provisionMnemonicEntry(entry));
    }
    const keys = entries.filter((entry) => entry.type === QrSyncSecretTypes.PRIVATE_KEY);
    await attempt(() => this.#provisionPrivateKeyEntries(keys));
    await attempt(() => this.#options.flush());
    // Do this before syncing with the user storage, which may take long. Otherwise a login after the app was killed
    // would undo the user's later changes.
    if (failures.length === 0) messenger.call('QrSyncController:completeProvisioning');
    // If the wallet was locked meanwhile, the next login continues.
    else if (messenger.call('KeyringController:getState').isUnlocked) {
      messenger.call('QrSyncController:markProvisioningFailed');
    }
    await this.reconcileWithUserStorage();
    if (failures.length > 0) throw failures[0];
  }

  assertMetadataProvisioningPreconditions(
    provisioningStatus: QrSyncControllerState['provisioningStatus'],
    provisioningMetadata: QrSyncProvisioningMetadata | null,
  ): QrSyncProvisioningMetadata {
    const required = QrSyncProvisioningStatuses.SECRETS_IMPORTED;
    if (provisioningStatus !== required) {
      throw new Error(`QR sync metadata provisioning requires provisioningStatus ${required}`);
    }
    if (!provisioningMetadata) throw new Error('QR sync metadata provisioning requires provisioning metadata');
    return provisioningMetadata;
  }

  async importSingleSecretToVault(secret: QrSyncSecretImport): Promise<void> {
    const { messenger } = this.#options;
    const { index, type, value } = secret;
    if (type === QrSyncSecretTypes.MNEMONIC) {
      const entropySource = (await this.#findEntropySource(secret)) ?? (await this.importMnemonicToVault(value));
      messenger.call('QrSyncController:enrichProvisioningEntry', index, { entropySource });
    } else if (type === QrSyncSecretTypes.PRIVATE_KEY) {
      const address = await this.#options.getFirstAddress(secret);
      const isHere = messenger.call('AccountsController:getAccountByAddress', address) !== undefined;
      const accountAddress = isHere
        ? address
        : await messenger.call('KeyringController:importAccountWithStrategy', AccountImportStrategy.privateKey, [
            value,
          ]);
      if (accountAddress) messenger.call('QrSyncController:enrichProvisioningEntry', index, { accountAddress });
    } else {
      const error = new Error('QrSyncProvisioningService: Unknown secret type');
      this.reportImportSecretsFailure(error, QrSyncOperations.IMPORT_SECRETS_UNKNOWN_TYPE, {
        secretType: String(type),
      });
    }
  }

  async importMnemonicToVault(phrase: string): Promise<string> {
    const { messenger, mayCoverImportedKeys } = this.#options;
    const { entropySource } = await messenger.call('MultichainAccountService:createMultichainAccountWallet', {
      type: 'import',
      mnemonic: mnemonicPhraseToBytes(phrase),
      mayCoverImportedKeys: mayCoverImportedKeys?.(),
    });
    return entropySource;
  }

  /** The id of the keyring whose phrase derives the same first account. */
  async #findEntropySource(secret: QrSyncSecretImport): Promise<string | undefined> {
    const address = await this.#options.getFirstAddress(secret);
    const { keyrings } = this.#options.messenger.call('KeyringController:getState');
    return keyrings.find(
      ({ type, accounts }) => type === KeyringTypes.hd && accounts.some((account) => isSameHex(account, address)),
    )?.metadata.id;
  }

  reportImportSecretsFailure(
    error: Error,
    operation: Parameters<ReportQrSyncFailure>[1]['operation'],
    extras?: Record<string, unknown>,
  ): void {
    const { syncFlow } = this.#options.messenger.call('QrSyncController:getState');
    this.#options.reportQrSyncFailure(error, {
      surface: QrSyncSurfaces.IMPORT,
      operation,
      source: QrSyncTelemetrySources.PROVISIONING_IMPORT_SECRETS,
      ...(syncFlow && { syncFlow }),
      ...(extras && { extras }),
    });
  }

  async provisionMnemonicEntry({ index, entropySource, groups = [], name }: QrSyncMnemonicMetadata): Promise<void> {
    const { messenger, reportQrSyncFailure } = this.#options;
    if (!entropySource) throw new Error(`QR sync metadata entry ${index} has no entropy source`);
    await this.createMnemonicGroups(entropySource, groups);
    const wallet = messenger
      .call('AccountTreeController:getAccountWalletObjects')
      .find(({ type, metadata }) => type === AccountWalletType.Entropy && metadata.entropy?.id === entropySource);
    if (!wallet) throw new Error(`Unable to resolve account tree wallet for entropy source ${entropySource}`);
    if (name && cleanLabel(name)) messenger.call('AccountTreeController:setAccountWalletName', wallet.id, name);
    const wishes = groups.map(({ groupIndex, ...wish }) => {
      const groupId = toMultichainAccountGroupId(
        wallet.id as Parameters<typeof toMultichainAccountGroupId>[0],
        groupIndex,
      );
      if (!wallet.groups[groupId]) {
        throw new Error(`Unable to resolve account group ${groupIndex} for entropy source ${entropySource}`);
      }
      return [groupId, wish] as const;
    });
    this.applyGroupMetadata(wallet.id, wishes);
    // The accounts on other chains follow when their clients are ready, which may be much later.
    messenger.call('MultichainAccountService:alignWallet', entropySource).catch((error) =>
      reportQrSyncFailure(error, {
        surface: QrSyncSurfaces.IMPORT,
        operation: QrSyncOperations.PROVISION_FROM_METADATA,
        source: QrSyncTelemetrySources.PROVISIONING_RECONCILE,
      }),
    );
  }

  /** Creates every account up to the last listed one, including those between. */
  async createMnemonicGroups(entropySource: string, groups: readonly QrSyncAccountGroup[]): Promise<void> {
    const { messenger } = this.#options;
    const toGroupIndex = Math.max(0, ...groups.map(({ groupIndex }) => groupIndex));
    if (toGroupIndex === 1) {
      await messenger.call('MultichainAccountService:createMultichainAccountGroup', { entropySource, groupIndex: 1 });
    } else if (toGroupIndex > 1) {
      const range = { entropySource, fromGroupIndex: 1, toGroupIndex };
      await messenger.call('MultichainAccountService:createMultichainAccountGroups', range);
    }
  }

  #provisionPrivateKeyEntries(entries: readonly QrSyncPrivateKeyMetadata[]): void {
    const byWallet = new Map<AccountWalletId, [AccountGroupId, GroupMetadata][]>();
    for (const entry of entries) {
      const { walletId, groupId, isDerived } = this.provisionPrivateKeyEntry(entry);
      // The phrase's entry has already named this account.
      if (isDerived) continue;
      byWallet.set(walletId, [...(byWallet.get(walletId) ?? []), [groupId, entry]]);
    }
    for (const [walletId, wishes] of byWallet) this.applyGroupMetadata(walletId, wishes);
  }

  /** Finds the wallet and group of an imported key's account. */
  provisionPrivateKeyEntry({ index, accountAddress }: QrSyncPrivateKeyMetadata) {
    const { messenger } = this.#options;
    if (!accountAddress) throw new Error(`QR sync metadata entry ${index} has no account address`);
    const account = messenger.call('AccountsController:getAccountByAddress', accountAddress);
    if (!account) throw new Error(`Unable to resolve account for address ${accountAddress}`);
    for (const wallet of messenger.call('AccountTreeController:getAccountWalletObjects')) {
      const group = Object.values(wallet.groups).find(({ accounts }) => accounts.includes(account.id));
      if (group)
        return { walletId: wallet.id, groupId: group.id, isDerived: wallet.type === AccountWalletType.Entropy };
    }
    throw new Error(`Unable to resolve account tree group for address ${accountAddress}`);
  }

  /**
   * Sets all names of a wallet at once, as two accounts may have swapped theirs. It never unpins an account or shows a
   * hidden one.
   */
  applyGroupMetadata(walletId: AccountWalletId, wishes: readonly (readonly [AccountGroupId, GroupMetadata])[]): void {
    const { messenger } = this.#options;
    // Invisible names are left out, and the account keeps its own.
    const names = Object.fromEntries(
      wishes.flatMap(([groupId, { name }]) => (cleanLabel(name) ? [[groupId, name]] : [])),
    );
    messenger.call('AccountTreeController:setAccountGroupNames', walletId, names);
    for (const [groupId, { pinned, hidden }] of wishes) {
      if (pinned) messenger.call('AccountTreeController:setAccountGroupPinned', groupId, true);
      if (hidden) messenger.call('AccountTreeController:setAccountGroupHidden', groupId, true);
    }
  }

  async reconcileWithUserStorage(): Promise<void> {
    const { messenger, reportQrSyncFailure } = this.#options;
    try {
      await messenger.call('AccountTreeController:syncWithUserStorage');
    } catch (error) {
      const { syncFlow } = messenger.call('QrSyncController:getState');
      reportQrSyncFailure(error, {
        surface: QrSyncSurfaces.IMPORT,
        operation: QrSyncOperations.USER_STORAGE_RECONCILIATION,
        source: QrSyncTelemetrySources.PROVISIONING_RECONCILE,
        ...(syncFlow && { syncFlow }),
      });
    }
  }
}
