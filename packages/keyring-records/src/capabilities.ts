/*
 * Checks the description of what a keyring supports. Objects are strict at every level, so an
 * unknown feature name is an error, and at least one scope is required.
 */
import * as v from 'valibot';
import { ExportPrivateKeyFormatStruct, ImportPrivateKeyFormatStruct } from './creation';
import { CaipChainIdStruct } from './values';

/**
 * A flag may be missing, true or false, but a key present with the value undefined is refused.
 */
const flag = v.exactOptional(v.boolean());

/** A keyring's features in addition to signing. */
export const KeyringCapabilitiesStruct = v.strictObject({
  scopes: v.pipe(v.array(CaipChainIdStruct), v.nonEmpty()),
  bip44: v.exactOptional(
    v.strictObject({ derivePath: flag, deriveIndex: flag, deriveIndexRange: flag, discover: flag }),
  ),
  privateKey: v.exactOptional(
    v.strictObject({
      importFormats: v.exactOptional(v.array(ImportPrivateKeyFormatStruct)),
      exportFormats: v.exactOptional(v.array(ExportPrivateKeyFormatStruct)),
    }),
  ),
  custom: v.exactOptional(v.strictObject({ createAccounts: flag })),
  moxel: v.exactOptional(
    v.strictObject({
      assets: v.exactOptional(v.strictObject({ metadata: flag, balances: flag })),
      transactions: flag,
      selectedAccounts: flag,
      resolveAccountAddress: flag,
    }),
  ),
});
