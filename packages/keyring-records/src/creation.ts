/*
 * Checks the data for creating, discovering, importing and exporting accounts. The `type` field
 * decides which set of creation fields applies, and smaller structs such as the path and the
 * encoding are shared between the formats.
 */
import { AccountCreationType, type CreateAccountOptions, PrivateKeyEncoding } from '@nembra/keyring-controller';
import * as v from 'valibot';
import { KeyringAccountTypeStruct } from './accounts';
import { CaipChainIdStruct, JsonStruct, oneOf } from './values';

/**
 * At least one numeric step must follow `m`, each with an optional apostrophe: `m/44'/60'/0'/0/0`
 * passes, while `m` alone and `m/` fail.
 */
export const DerivationPathStruct = v.pipe(v.string(), v.regex(/^m(\/\d+'?)+$/));

export const PrivateKeyEncodingStruct = oneOf(PrivateKeyEncoding);

const { Bip44DerivePath, Bip44DeriveIndex, Bip44DeriveIndexRange, Bip44Discover, Custom, PrivateKeyImport } =
  AccountCreationType;
const entropySource = v.string();

/**
 * The variant picks its member by `type`, so an error concerns the fields of that kind. Only the
 * custom kind accepts further fields, and their values must be JSON.
 */
export const CreateAccountOptionsStruct = v.variant('type', [
  v.strictObject({ type: v.literal(Bip44DerivePath), entropySource, derivationPath: DerivationPathStruct }),
  v.strictObject({ type: v.literal(Bip44DeriveIndex), entropySource, groupIndex: v.number() }),
  v.strictObject({
    type: v.literal(Bip44DeriveIndexRange),
    entropySource,
    range: v.strictObject({ from: v.number(), to: v.number() }),
  }),
  v.strictObject({ type: v.literal(Bip44Discover), entropySource, groupIndex: v.number() }),
  v.objectWithRest({ type: v.literal(Custom) }, JsonStruct),
  v.strictObject({
    type: v.literal(PrivateKeyImport),
    privateKey: v.string(),
    encoding: PrivateKeyEncodingStruct,
    accountType: v.exactOptional(KeyringAccountTypeStruct),
  }),
]) as v.GenericSchema<unknown, CreateAccountOptions>;

export const DiscoveredAccountType = { Bip44: 'bip44' } as const;

export const DiscoveredAccountStruct = v.strictObject({
  type: v.literal(DiscoveredAccountType.Bip44),
  scopes: v.array(CaipChainIdStruct),
  derivationPath: DerivationPathStruct,
});

/**
 * An import format can name an account type; the export format below has only the encoding.
 */
export const ImportPrivateKeyFormatStruct = v.strictObject({
  encoding: PrivateKeyEncodingStruct,
  type: v.exactOptional(KeyringAccountTypeStruct),
});

export const ExportPrivateKeyFormatStruct = v.strictObject({ encoding: PrivateKeyEncodingStruct });

export const ExportAccountPrivateKeyOptionsStruct = v.strictObject({
  type: v.literal('private-key'),
  encoding: PrivateKeyEncodingStruct,
});

/**
 * Has the same three fields as the result of `exportAccount` in `LocalKeyringV2`.
 */
export const PrivateKeyExportedAccountStruct = v.strictObject({
  type: v.literal('private-key'),
  privateKey: v.string(),
  encoding: PrivateKeyEncodingStruct,
});
