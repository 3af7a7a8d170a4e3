import { TimeMsSchema } from '@nembra/primitives';
import * as v from 'valibot';

/** The highest accepted index: a forged record must not make a phone derive accounts for hours. */
const LAST_GROUP_INDEX = 999;

const UpdatableField = <Value>(value: v.GenericSchema<unknown, Value>) =>
  v.strictObject({ value, lastUpdatedAt: TimeMsSchema });

export const UserStorageSyncedWalletSchema = v.strictObject({
  name: v.optional(UpdatableField(v.string())),
  isLegacyAccountSyncingDisabled: v.optional(v.boolean()),
});

export const UserStorageSyncedWalletGroupSchema = v.strictObject({
  name: v.optional(UpdatableField(v.string())),
  pinned: v.optional(UpdatableField(v.boolean())),
  hidden: v.optional(UpdatableField(v.boolean())),
  groupIndex: v.pipe(v.number(), v.integer(), v.minValue(0), v.maxValue(LAST_GROUP_INDEX)),
});

/** `a` is the address, `n` the name, `nlu` the name's time. */
export const LegacyUserStorageSyncedAccountSchema = v.strictObject({
  v: v.optional(v.string()),
  i: v.optional(v.string()),
  a: v.optional(v.string()),
  n: v.optional(v.string()),
  nlu: v.optional(v.number()),
});

export type UserStorageSyncedWallet = v.InferOutput<typeof UserStorageSyncedWalletSchema>;
export type UserStorageSyncedWalletGroup = v.InferOutput<typeof UserStorageSyncedWalletGroupSchema>;
export type LegacyUserStorageSyncedAccount = v.InferOutput<typeof LegacyUserStorageSyncedAccountSchema>;

export function assertValidUserStorageWallet(record: unknown): asserts record is UserStorageSyncedWallet {
  check(UserStorageSyncedWalletSchema, record, 'Invalid user storage wallet data: ');
}

export function assertValidUserStorageGroup(record: unknown): asserts record is UserStorageSyncedWalletGroup {
  check(UserStorageSyncedWalletGroupSchema, record, 'Invalid user storage group data: ');
}

export function assertValidLegacyUserStorageAccount(record: unknown): asserts record is LegacyUserStorageSyncedAccount {
  check(LegacyUserStorageSyncedAccountSchema, record, 'Invalid legacy user storage account data: ');
}

function check(schema: v.GenericSchema, record: unknown, prefix: string): void {
  const result = v.safeParse(schema, record);
  if (result.success) return;
  const failures = result.issues.map((issue) => `[${v.getDotPath(issue) ?? ''}] ${issue.message}`);
  throw new Error(`${prefix}Invalid user storage data: ${failures.join(', ')}`);
}
