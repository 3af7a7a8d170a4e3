/*
 * Keeps the address book and its stored copy in step in two ways. Address book events go through
 * `follow`, which writes one contact at a time, while a full sync reads the stored contacts,
 * merges them, applies the result locally and then stores the rest. Both share the controller's
 * `contactWork`: its flags tell the two apart, its `writes` queue changes per contact, and a
 * changed `era` makes work that has already started stop.
 */
import type { AddressBookEntry } from '@nembra/address-book-controller';
import { mergeContacts } from './mergeContacts';
import { createContactKey, isContactBridgedFromAccounts } from './records';
import {
  canPerformContactSyncing,
  deleteContactInRemoteStorage,
  getRemoteContacts,
  isStorable,
  saveContactsToUserStorage,
  TraceName,
  traceOf,
  updateContactInRemoteStorage,
} from './remoteContacts';
import type { ContactSyncingCallbacks, ContactSyncingOptions } from './types';

/** Limits the repeated comparisons while the user keeps editing. */
const MOST_ROUNDS = 5;

/** Stores each change of a contact at once. */
export function setupContactSyncingSubscriptions(options: ContactSyncingOptions): void {
  const messenger = options.getMessenger();
  messenger.subscribe('AddressBookController:contactUpdated', (entry) => {
    follow(entry, undefined, updateContactInRemoteStorage);
  });
  messenger.subscribe('AddressBookController:contactDeleted', (entry) => {
    // The deletion must be later than the contact it removes, even if this clock is behind: with
    // an update at 5000 and a clock at 4000, it gets 5001.
    follow(entry, Math.max(Date.now(), (entry.lastUpdatedAt ?? 0) + 1), deleteContactInRemoteStorage);
  });

  function follow(entry: AddressBookEntry, deletedAt: number | undefined, write: typeof updateContactInRemoteStorage) {
    const controller = options.getUserStorageControllerInstance();
    const { contactWork } = controller;
    // Changes made by `syncOnce` also arrive here as events, and writing them back would be
    // pointless. `isApplying` is true only during a loop without `await`, so no user edit falls
    // into it.
    if (contactWork.isApplying || isContactBridgedFromAccounts(entry)) return;
    const key = createContactKey(entry);
    const deletedBefore = controller.state.deletedContacts[key];
    if (!deletedAt && deletedBefore && deletedBefore >= (entry.lastUpdatedAt ?? 0)) {
      // The contact was deleted by a phone whose clock is ahead. With an earlier time it would count as deleted again.
      const { address, name, chainId, memo } = entry;
      // A contact deleted at 9000 and added with 8000 gets 9001, which passes the check above and
      // beats the deletion in `mergeContacts`.
      const later = { ...entry, lastUpdatedAt: deletedBefore + 1 };
      options.getMessenger().call('AddressBookController:set', address, name, chainId, memo, later);
      return;
    }
    // Noted before the write, so a deletion survives a failed request. Otherwise the next merge
    // would bring the contact back from its stored copy. An update passes undefined, which clears
    // an earlier deletion.
    controller.noteDeletedContacts({ [key]: deletedAt });
    // The write below is skipped during a full sync, so `run` has to do another round.
    if (controller.state.isContactSyncingInProgress) contactWork.hasMissedChange = true;
    // Two parallel writes of one contact could arrive in the wrong order.
    const { era, writes } = contactWork;
    const last = (writes.get(key) ?? Promise.resolve())
      .then(async () => {
        // Checked when the write's turn comes, because a sync may have started or the era may have
        // changed while it was queued.
        if (era === contactWork.era && canPerformContactSyncing(options)) await write(entry, options);
      })
      // The next full sync will store the change.
      .catch(() => undefined)
      .finally(() => writes.get(key) === last && writes.delete(key));
    // Promise callbacks run after this line, so `finally` finds the entry. It removes only its
    // own, since a later write may have taken the place.
    writes.set(key, last);
  }
}

/** Syncs the contacts with their stored copies. Changes nothing if the copies cannot be read. */
export function syncContactsWithUserStorage(
  callbacks: ContactSyncingCallbacks,
  options: ContactSyncingOptions,
): Promise<void> {
  const { contactWork } = options.getUserStorageControllerInstance();
  // A second caller shares the running sync, and its own callbacks are not used.
  if (contactWork.running) return contactWork.running;
  const running = traceOf(options)({ name: TraceName.ContactSyncFull }, () => run(callbacks, options)).finally(() => {
    if (contactWork.running === running) contactWork.running = undefined;
  });
  contactWork.running = running;
  return running;
}

async function run(callbacks: ContactSyncingCallbacks, options: ContactSyncingOptions): Promise<void> {
  const controller = options.getUserStorageControllerInstance();
  const { contactWork } = controller;
  const { era } = contactWork;
  // A running write could overwrite what this sync stores.
  await Promise.all(contactWork.writes.values());
  // This must come before the progress flag is set, because `canPerformContactSyncing` is false
  // while a sync is in progress.
  if (era !== contactWork.era || !canPerformContactSyncing(options)) return;
  controller.setContactSyncingInProgress(true);
  try {
    for (let round = 0; round < MOST_ROUNDS; round += 1) {
      // Reset before the round reads anything, so that a change during the round is not lost.
      contactWork.hasMissedChange = false;
      await syncOnce(callbacks, options);
      if (era !== contactWork.era || !contactWork.hasMissedChange) break;
    }
  } finally {
    // After a change of era, the flag may already belong to other work.
    if (era === contactWork.era) controller.setContactSyncingInProgress(false);
  }
}

async function syncOnce(callbacks: ContactSyncingCallbacks, options: ContactSyncingOptions): Promise<void> {
  const messenger = options.getMessenger();
  const controller = options.getUserStorageControllerInstance();
  const { contactWork } = controller;
  const { era } = contactWork;
  const remote = await getRemoteContacts(options).catch((error) => {
    callbacks.onContactSyncErroneousSituation('The stored contacts could not be read', { error });
    throw error;
  });
  if (era !== contactWork.era) return;

  // Nothing is awaited from here to the end of the loop, so the user cannot change a contact
  // between the listing and the applying.
  const local = messenger
    .call('AddressBookController:list')
    .filter((entry) => !isContactBridgedFromAccounts(entry) && isStorable(entry));
  const { toApply, toStore } = mergeContacts({ local, deleted: controller.state.deletedContacts, remote });
  const written = new Map(local.map((entry) => [createContactKey(entry), entry.address]));
  contactWork.isApplying = true;
  try {
    for (const entry of toApply) {
      const { name, chainId, memo, deletedAt } = entry;
      const key = createContactKey(entry);
      // The address book treats different spellings of an address as different contacts.
      const address = written.get(key) ?? entry.address;
      // Noted even if the phone never held the contact. The next merge then finds both sides equal
      // instead of applying the same deletion again.
      controller.noteDeletedContacts({ [key]: deletedAt });
      if (!deletedAt) {
        messenger.call('AddressBookController:set', address, name, chainId, memo, entry);
        callbacks.onContactUpdated();
      } else if (written.has(key)) {
        messenger.call('AddressBookController:delete', chainId, address);
        callbacks.onContactDeleted();
      }
    }
  } finally {
    contactWork.isApplying = false;
  }
  // `isApplying` is false again by now, so edits during this request count as the user's and lead
  // to another round.
  await saveContactsToUserStorage(toStore, options);
}
