import type { AccountWalletId } from '../types';
import type { BackupAndSyncContext } from './createBackupAndSyncContext';
import {
  assertValidLegacyUserStorageAccount,
  assertValidUserStorageGroup,
  assertValidUserStorageWallet,
  type LegacyUserStorageSyncedAccount,
  type UserStorageSyncedWallet,
  type UserStorageSyncedWalletGroup,
} from './records';
import {
  USER_STORAGE_GROUPS_FEATURE_KEY,
  USER_STORAGE_LEGACY_ACCOUNTS_FEATURE_KEY,
  USER_STORAGE_WALLETS_FEATURE_ENTRY_KEY,
  USER_STORAGE_WALLETS_FEATURE_KEY,
} from './userStorageKeys';

const WALLET_PATH = `${USER_STORAGE_WALLETS_FEATURE_KEY}.${USER_STORAGE_WALLETS_FEATURE_ENTRY_KEY}`;

/** Reads the wallet's record; undefined if there is none, or an invalid one. */
export async function getWalletFromUserStorage(
  { messenger }: BackupAndSyncContext,
  entropySource: string,
): Promise<UserStorageSyncedWallet | undefined> {
  const text = await messenger.call('UserStorageController:performGetStorage', WALLET_PATH, entropySource);
  return text === null ? undefined : readRecords(messenger, [text], assertValidUserStorageWallet)[0];
}

export async function getGroupsFromUserStorage(
  context: BackupAndSyncContext,
  entropySource: string,
): Promise<UserStorageSyncedWalletGroup[]> {
  return readFeature(context, USER_STORAGE_GROUPS_FEATURE_KEY, entropySource, assertValidUserStorageGroup);
}

export async function getLegacyAccountsFromUserStorage(
  context: BackupAndSyncContext,
  entropySource: string,
): Promise<LegacyUserStorageSyncedAccount[]> {
  const feature = USER_STORAGE_LEGACY_ACCOUNTS_FEATURE_KEY;
  return readFeature(context, feature, entropySource, assertValidLegacyUserStorageAccount);
}

export async function pushWalletToUserStorage(
  { controller, messenger }: BackupAndSyncContext,
  { id, entropySource }: { id: AccountWalletId; entropySource: string },
): Promise<void> {
  const record: UserStorageSyncedWallet = {
    ...controller.state.accountWalletsMetadata[id],
    isLegacyAccountSyncingDisabled: true,
  };
  await messenger.call('UserStorageController:performSetStorage', WALLET_PATH, JSON.stringify(record), entropySource);
}

export async function pushGroupsToUserStorage(
  { messenger }: BackupAndSyncContext,
  entropySource: string,
  groups: UserStorageSyncedWalletGroup[],
): Promise<void> {
  if (groups.length === 0) return;
  const entries = groups.map((group): [string, string] => [String(group.groupIndex), JSON.stringify(group)]);
  await messenger.call(
    'UserStorageController:performBatchSetStorage',
    USER_STORAGE_GROUPS_FEATURE_KEY,
    entries,
    entropySource,
  );
}

async function readFeature<Stored>(
  { messenger }: BackupAndSyncContext,
  feature: string,
  entropySource: string,
  assertValid: (record: unknown) => asserts record is Stored,
): Promise<Stored[]> {
  const texts = await messenger.call(
    'UserStorageController:performGetStorageAllFeatureEntries',
    feature,
    entropySource,
  );
  return readRecords(messenger, texts ?? [], assertValid);
}

/** Parses stored records. Invalid ones are reported and left out. */
function readRecords<Stored>(
  messenger: BackupAndSyncContext['messenger'],
  texts: string[],
  assertValid: (record: unknown) => asserts record is Stored,
): Stored[] {
  return texts.flatMap((text) => {
    try {
      const record: unknown = JSON.parse(text);
      assertValid(record);
      return [record];
    } catch (error) {
      messenger.captureException(error);
      return [];
    }
  });
}
