/*
 * Checks account records at run time, with a general format, an older one and stricter ones for
 * three account types. The objects are strict, so a field that is not listed is an error. The
 * stricter formats start from the shared fields and narrow the scopes, type, address and methods.
 */
import {
  AnyAccountType,
  BtcAccountType,
  EthAccountType,
  type KeyringAccount,
  SolAccountType,
  TrxAccountType,
  XlmAccountType,
} from '@nembra/primitives';
import * as v from 'valibot';
import { SolMethod, TrxMethod, XlmMethod } from './methods';
import { CaipChainIdStruct, JsonRecordStruct, oneOf, UuidStruct } from './values';

/**
 * The keys are written out because the enums share member names: spreading both `EthAccountType`
 * and `TrxAccountType` would keep only one `Eoa`.
 */
export const KeyringAccountTypeStruct = oneOf({
  ethEoa: EthAccountType.Eoa,
  ethErc4337: EthAccountType.Erc4337,
  ...BtcAccountType,
  sol: SolAccountType.DataAccount,
  trx: TrxAccountType.Eoa,
  xlm: XlmAccountType.Account,
  any: AnyAccountType.Account,
});

const accountFields = {
  id: UuidStruct,
  type: KeyringAccountTypeStruct,
  address: v.string(),
  scopes: v.array(CaipChainIdStruct),
  options: JsonRecordStruct,
  methods: v.array(v.string()),
};

/** An account as its keyring reports it. */
export const KeyringAccountStruct = v.strictObject(accountFields) as v.GenericSchema<unknown, KeyringAccount>;

/** The older format, which does not contain the account's chains. */
export const KeyringAccountV1Struct = v.strictObject(v.omit(v.strictObject(accountFields), ['scopes']).entries);

export const KeyringAccountDataStruct = JsonRecordStruct;

const BASE58 = '[1-9a-km-zA-HJ-NP-Z]';
export const SolAddressStruct = v.pipe(v.string(), v.regex(new RegExp(`^${BASE58}{32,44}$`, 'i')));
export const TrxAddressStruct = v.pipe(v.string(), v.regex(new RegExp(`^T${BASE58}{33}$`, 'i')));
/**
 * A `G` and 55 characters from A to Z and 2 to 7, so 56 in all; lower case fails.
 */
export const XlmAddressStruct = v.pipe(v.string(), v.regex(/^G[A-Z2-7]{55}$/));

/**
 * A general record may have an empty list of scopes, but the chain-specific ones below need at
 * least one.
 */
const scopes = v.pipe(v.array(CaipChainIdStruct), v.nonEmpty());

/**
 * The fields after the spread replace the shared ones of the same name, so the spread has to come
 * first. Only `id` and `options` keep their general check.
 */
export const SolDataAccountStruct = v.strictObject({
  ...accountFields,
  scopes,
  type: v.literal(SolAccountType.DataAccount),
  address: SolAddressStruct,
  methods: v.array(oneOf(SolMethod)),
});

export const TrxEoaAccountStruct = v.strictObject({
  ...accountFields,
  scopes,
  type: v.literal(TrxAccountType.Eoa),
  address: TrxAddressStruct,
  methods: v.array(oneOf(TrxMethod)),
});

export const XlmAccountStruct = v.strictObject({
  ...accountFields,
  scopes,
  type: v.literal(XlmAccountType.Account),
  address: XlmAddressStruct,
  methods: v.array(oneOf(XlmMethod)),
});
