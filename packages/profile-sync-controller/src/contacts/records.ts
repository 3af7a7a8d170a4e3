import type { AddressBookEntry } from '@nembra/address-book-controller';
import { TimeMsSchema } from '@nembra/primitives';
import * as v from 'valibot';

export const USER_STORAGE_FEATURE_NAMES = { addressBook: 'addressBook' } as const;
export const USER_STORAGE_VERSION_KEY = 'v';
export const USER_STORAGE_VERSION = '1';

/** The stored format of a contact, with its keys in this order. */
export type UserStorageContactEntry = {
  [USER_STORAGE_VERSION_KEY]: typeof USER_STORAGE_VERSION;
  a: string;
  n: string;
  c: string;
  m?: string;
  t?: string;
  e?: boolean;
  lu: number;
  dt?: number;
};

const RecordSchema = v.object({
  // Both values become keys of the address book.
  a: v.pipe(v.string(), v.regex(/^[0-9a-zA-Z]{1,128}$/)),
  c: v.pipe(v.string(), v.regex(/^(0x[\da-f]{1,64}|[a-z\d-]{3,8}:[\w-]{1,32})$/i)),
  n: v.string(),
  m: v.optional(v.string()),
  t: v.optional(v.string()),
  e: v.optional(v.boolean()),
  lu: v.optional(TimeMsSchema),
  dt: v.optional(TimeMsSchema),
});

/** Whether the entry only represents one of the wallet's own accounts. */
export function isContactBridgedFromAccounts({ chainId }: Pick<AddressBookEntry, 'chainId'>): boolean {
  return String(chainId) === '*';
}

/** A contact always has the same key, however its address is written. */
export function createContactKey({ address, chainId }: Pick<AddressBookEntry, 'address' | 'chainId'>): string {
  if (!address) throw new Error('Contact address is required to create storage key');
  return `${chainId}_${address.toLowerCase()}`;
}

export function mapAddressBookEntryToUserStorageEntry(entry: AddressBookEntry): UserStorageContactEntry {
  const { address, name, chainId, memo, addressType, isEns, lastUpdatedAt, deletedAt } = entry;
  return {
    [USER_STORAGE_VERSION_KEY]: USER_STORAGE_VERSION,
    a: address,
    n: name,
    c: chainId,
    ...(memo && { m: memo }),
    ...(addressType && { t: addressType }),
    ...(isEns && { e: true }),
    lu: lastUpdatedAt || Date.now(),
    ...(deletedAt && { dt: deletedAt }),
  };
}

export function mapUserStorageEntryToAddressBookEntry(
  record: Omit<UserStorageContactEntry, 'v' | 'lu'> & { lu?: number },
): AddressBookEntry {
  const { a, n, c, m = '', t, e = false, lu, dt } = record;
  return {
    address: a,
    name: n,
    chainId: c,
    memo: m,
    isEns: e,
    ...(t && { addressType: t }),
    ...(dt && { deletedAt: dt }),
    ...(lu && { lastUpdatedAt: lu }),
  };
}

/** Throws if the text is not a contact. */
export function readContact(text: string): AddressBookEntry {
  return mapUserStorageEntryToAddressBookEntry(v.parse(RecordSchema, JSON.parse(text)));
}
