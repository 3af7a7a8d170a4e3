/*
 * Reads and writes the stored contacts through the user storage controller, each as a JSON text
 * under a key made of its chain and lower-case address. The functions for single changes check
 * `canPerformContactSyncing` first and do nothing during a full sync. `getRemoteContacts` and
 * `saveContactsToUserStorage` skip that check, because they serve the full sync itself, when it
 * would be false. A deletion is stored as an entry with a deletion time, so that other phones can
 * learn of it.
 */
import type { AddressBookEntry } from '@nembra/address-book-controller';
import { traceFallback } from '@nembra/controller-host';
import {
  createContactKey,
  mapAddressBookEntryToUserStorageEntry,
  readContact,
  USER_STORAGE_FEATURE_NAMES,
} from './records';
import type { ContactSyncingOptions } from './types';

export const TraceName = {
  ContactSyncFull: 'Contact Sync Full',
  ContactSyncSaveBatch: 'Contact Sync Save Batch',
  ContactSyncUpdateRemote: 'Contact Sync Update Remote',
  ContactSyncDeleteRemote: 'Contact Sync Delete Remote',
} as const;

const { addressBook: FEATURE } = USER_STORAGE_FEATURE_NAMES;
/**
 * An entry without `lastUpdatedAt` is stored with the current time.
 */
const toText = (entry: AddressBookEntry) => JSON.stringify(mapAddressBookEntryToUserStorageEntry(entry));
/**
 * Address `0xAB` on chain `0x1` gives `addressBook.0x1_0xab`. The batch write passes the feature
 * and the key separately instead.
 */
const toPath = (entry: AddressBookEntry) => `${FEATURE}.${createContactKey(entry)}`;

/** Whether single changes can be stored now. */
export function canPerformContactSyncing({
  getMessenger,
  getUserStorageControllerInstance,
}: ContactSyncingOptions): boolean {
  const { state } = getUserStorageControllerInstance();
  return (
    state.isBackupAndSyncEnabled &&
    state.isContactSyncingEnabled &&
    !state.isContactSyncingInProgress &&
    getMessenger().call('AuthenticationController:isSignedIn')
  );
}

/**
 * Replaces the stored contact without reading it first. Errors reach the caller, and `follow`
 * ignores them because a full sync can store the change later.
 */
export async function updateContactInRemoteStorage(
  entry: AddressBookEntry,
  options: ContactSyncingOptions,
): Promise<void> {
  const { lastUpdatedAt, chainId } = entry;
  const data = {
    chainId,
    hasTimestamp: Boolean(lastUpdatedAt),
    hasMemo: Boolean(entry.memo),
    isUpdate: Boolean(lastUpdatedAt),
  };
  await traceOf(options)({ name: TraceName.ContactSyncUpdateRemote, data }, async () => {
    if (!canPerformContactSyncing(options) || !isStorable(entry)) return;
    await options.getUserStorageControllerInstance().performSetStorage(toPath(entry), toText(entry));
  });
}

/** Marks the stored contact as deleted. Does nothing if it was never stored. */
export async function deleteContactInRemoteStorage(
  entry: AddressBookEntry,
  options: ContactSyncingOptions,
): Promise<void> {
  await traceOf(options)({ name: TraceName.ContactSyncDeleteRemote }, async () => {
    // `isStorable` has to come before `toPath`, which throws for an empty address.
    if (!canPerformContactSyncing(options) || !isStorable(entry)) return;
    try {
      const storage = options.getUserStorageControllerInstance();
      const stored = await storage.performGetStorage(toPath(entry));
      if (!stored) return;
      const contact = readContact(stored);
      // The time must exceed that of the stored copy, which another phone may have written: with
      // 7000 stored and a clock at 6500, the result is 7001.
      const deletedAt = Math.max(Date.now(), (contact.lastUpdatedAt ?? 0) + 1);
      // Both times are set, since the merge compares `lastUpdatedAt` first and uses `deletedAt` to
      // recognise a deletion.
      await storage.performSetStorage(toPath(entry), toText({ ...contact, deletedAt, lastUpdatedAt: deletedAt }));
    } catch {
      // The controller remembers the deletion, and the next full sync stores it.
    }
  });
}

/**
 * All stored contacts, including deleted ones. Throws if they cannot be read: an empty list would make a merge
 * overwrite them.
 */
export async function getRemoteContacts(options: ContactSyncingOptions): Promise<AddressBookEntry[]> {
  // One unreadable contact is left out and the others are still returned, whereas a failure of the
  // whole request rejects.
  return (await readTexts(options)).flatMap((text) => {
    try {
      return [readContact(text)];
    } catch {
      // The report has a fixed text, so nothing from the contact gets into it.
      options.getMessenger().captureException(new Error('A stored contact could not be read'));
      return [];
    }
  });
}

export async function saveContactsToUserStorage(
  entries: AddressBookEntry[],
  options: ContactSyncingOptions,
): Promise<void> {
  // Without changes, neither a trace nor a request is started.
  if (entries.length === 0) return;
  const data = {
    contactCount: entries.length,
    hasBatchOperations: entries.length > 1,
    chainCount: new Set(entries.map(({ chainId }) => chainId)).size,
    hasMemosCount: entries.filter(({ memo }) => memo).length,
  };
  await traceOf(options)({ name: TraceName.ContactSyncSaveBatch, data }, async () => {
    const pairs = entries.map((entry): [string, string] => [createContactKey(entry), toText(entry)]);
    await options.getUserStorageControllerInstance().performBatchSetStorage(FEATURE, pairs);
  });
}

/**
 * A name of spaces only counts as missing, so `' '` gives false.
 */
export function isStorable({ address, chainId, name }: AddressBookEntry): boolean {
  return Boolean(address && chainId && name?.trim());
}

export function traceOf({ trace = traceFallback }: ContactSyncingOptions) {
  return trace;
}

async function readTexts({ getUserStorageControllerInstance }: ContactSyncingOptions): Promise<string[]> {
  // No result means an empty storage. A rejected call is passed on, which keeps "nothing stored"
  // apart from "not readable".
  return (await getUserStorageControllerInstance().performGetStorageAllFeatureEntries(FEATURE)) ?? [];
}
