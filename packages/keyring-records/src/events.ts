/*
 * Defines the names of the events and checks their messages. Each message has a `method` fixed to
 * one event name and a strict `params` object, both built by `event`, so a field not listed in
 * `params` is an error.
 */
import * as v from 'valibot';
import { KeyringAccountStruct, KeyringAccountV1Struct } from './accounts';
import { BalanceStruct } from './assets';
import { NembraOptionsStruct } from './requests';
import { CaipAssetTypeStruct, JsonRecordStruct, JsonStruct, UuidStruct } from './values';

/** The events that a keyring Moxel sends to the wallet. Moxels use these values: never change one. */
export const KeyringEvent = {
  AccountCreated: 'notify:accountCreated',
  AccountUpdated: 'notify:accountUpdated',
  AccountDeleted: 'notify:accountDeleted',
  RequestApproved: 'notify:requestApproved',
  RequestRejected: 'notify:requestRejected',
  AccountBalancesUpdated: 'notify:accountBalancesUpdated',
  AccountAssetListUpdated: 'notify:accountAssetListUpdated',
  AccountTransactionsUpdated: 'notify:accountTransactionsUpdated',
} as const;

/**
 * The struct with scopes is tried first. The older one is strict and has no `scopes`, so a record
 * with invalid scopes fails both instead of passing as the older format.
 */
const account = v.union([KeyringAccountStruct, KeyringAccountV1Struct]);

/**
 * The entries of the options struct are spread so that its fields lie directly in `params`, not in
 * a nested object.
 */
export const AccountCreatedEventStruct = event(KeyringEvent.AccountCreated, {
  account,
  accountNameSuggestion: v.exactOptional(v.string()),
  displayAccountNameSuggestion: v.exactOptional(v.boolean()),
  displayConfirmation: v.exactOptional(v.boolean()),
  ...NembraOptionsStruct.entries,
});
export const AccountUpdatedEventStruct = event(KeyringEvent.AccountUpdated, { account });
export const AccountDeletedEventStruct = event(KeyringEvent.AccountDeleted, { id: UuidStruct });

export const RequestApprovedEventStruct = event(KeyringEvent.RequestApproved, { id: UuidStruct, result: JsonStruct });
export const RequestRejectedEventStruct = event(KeyringEvent.RequestRejected, { id: UuidStruct });

export const AccountBalancesUpdatedEventStruct = event(KeyringEvent.AccountBalancesUpdated, {
  balances: v.record(UuidStruct, v.record(CaipAssetTypeStruct, BalanceStruct)),
});
/**
 * Both lists are required for each account, so a change that only adds assets still needs an empty
 * `removed`.
 */
export const AccountAssetListUpdatedEventStruct = event(KeyringEvent.AccountAssetListUpdated, {
  assets: v.record(
    UuidStruct,
    v.strictObject({ added: v.array(CaipAssetTypeStruct), removed: v.array(CaipAssetTypeStruct) }),
  ),
});
export const AccountTransactionsUpdatedEventStruct = event(KeyringEvent.AccountTransactionsUpdated, {
  transactions: v.record(UuidStruct, v.array(JsonRecordStruct)),
});

/**
 * A function declaration is hoisted, so the constants above can call it while the module loads; a
 * `const` arrow function here would throw.
 */
function event<Method extends string, Params extends v.ObjectEntries>(method: Method, params: Params) {
  return v.strictObject({ method: v.literal(method), params: v.strictObject(params) });
}
