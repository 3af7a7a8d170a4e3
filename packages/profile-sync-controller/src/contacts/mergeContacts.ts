import type { AddressBookEntry } from '@nembra/address-book-controller';
import { createContactKey, mapAddressBookEntryToUserStorageEntry } from './records';

export type ContactMerge = {
  /** Stored contacts that replace those on the phone; entries with `deletedAt` remove them. */
  toApply: AddressBookEntry[];
  /** Contacts that are missing or outdated in the storage. */
  toStore: AddressBookEntry[];
};

/** Merges both sides: the latest state of each contact wins, and a deletion counts like any other change. */
export function mergeContacts({
  local,
  deleted,
  remote,
}: {
  local: AddressBookEntry[];
  deleted: Record<string, number>;
  remote: AddressBookEntry[];
}): ContactMerge {
  const mine = new Map(local.map((entry) => [createContactKey(entry), entry]));
  const theirs = new Map(remote.map((entry) => [createContactKey(entry), entry]));
  const merge: ContactMerge = { toApply: [], toStore: [] };
  for (const key of new Set([...mine.keys(), ...theirs.keys()])) {
    const stored = theirs.get(key);
    const held = mine.get(key) ?? asDeleted(stored, deleted[key]);
    if (!held) merge.toApply.push(stored!);
    else if (!stored) merge.toStore.push(held);
    else {
      const order = compare(held, stored);
      if (order > 0) merge.toStore.push(held);
      if (order < 0) merge.toApply.push(stored);
    }
  }
  return merge;
}

/** For a deleted contact only the time is known; the other fields are taken from the stored copy. */
function asDeleted(stored: AddressBookEntry | undefined, deletedAt: number | undefined): AddressBookEntry | undefined {
  return stored && deletedAt ? { ...stored, deletedAt, lastUpdatedAt: deletedAt } : undefined;
}

/** Every phone must choose the same winner, even for two changes at the same time. */
function compare(left: AddressBookEntry, right: AddressBookEntry): number {
  const byTime = (left.lastUpdatedAt ?? 0) - (right.lastUpdatedAt ?? 0);
  if (byTime !== 0) return byTime;
  const byDeletion = Number(Boolean(left.deletedAt)) - Number(Boolean(right.deletedAt));
  if (byDeletion !== 0) return byDeletion;
  const [leftText, rightText] = [left, right].map((entry) => JSON.stringify(toContent(entry)));
  return leftText === rightText ? 0 : leftText! > rightText! ? 1 : -1;
}

// Each phone may write an address with different upper and lower case.
function toContent(entry: AddressBookEntry) {
  return { ...mapAddressBookEntryToUserStorageEntry(entry), a: entry.address.toLowerCase(), lu: 0, dt: 0 };
}
