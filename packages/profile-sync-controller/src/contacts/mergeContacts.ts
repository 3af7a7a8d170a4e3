import type { AddressBookEntry } from '@nembra/address-book-controller';
import { createContactKey, mapAddressBookEntryToUserStorageEntry } from './records';

export type ContactMerge = {
  /** Stored contacts that take the place of what is on the phone; those with `deletedAt` remove it. */
  toApply: AddressBookEntry[];
  /** What the storage lacks or has in an older form. */
  toStore: AddressBookEntry[];
};

/** Of each contact, the state that was reached last counts on both sides, a deletion like any other. */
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

/** Nothing can be said of a deleted contact but its time; the rest is as it was stored. */
function asDeleted(stored: AddressBookEntry | undefined, deletedAt: number | undefined): AddressBookEntry | undefined {
  return stored && deletedAt ? { ...stored, deletedAt, lastUpdatedAt: deletedAt } : undefined;
}

/** Every phone has to come to the same answer, also for two changes of one moment. */
function compare(left: AddressBookEntry, right: AddressBookEntry): number {
  const byTime = (left.lastUpdatedAt ?? 0) - (right.lastUpdatedAt ?? 0);
  if (byTime !== 0) return byTime;
  const byDeletion = Number(Boolean(left.deletedAt)) - Number(Boolean(right.deletedAt));
  if (byDeletion !== 0) return byDeletion;
  const [leftText, rightText] = [left, right].map((entry) => JSON.stringify(toContent(entry)));
  return leftText === rightText ? 0 : leftText! > rightText! ? 1 : -1;
}

// The letters of an address may be written differently on each phone.
function toContent(entry: AddressBookEntry) {
  return { ...mapAddressBookEntryToUserStorageEntry(entry), a: entry.address.toLowerCase(), lu: 0, dt: 0 };
}
