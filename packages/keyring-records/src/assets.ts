/*
 * Checks balances and assets. A fungible asset carries the balance fields beside its type, and a
 * non-fungible one only an id.
 */
import { DecimalAmountSchema } from '@nembra/primitives';
import * as v from 'valibot';
import { CaipAssetIdStruct, CaipAssetTypeStruct, JsonRecordStruct } from './values';

const balance = {
  amount: DecimalAmountSchema,
  unit: v.string(),
  metadata: v.exactOptional(JsonRecordStruct),
};

export const BalanceStruct = v.strictObject(balance);
export const FungibleAssetAmountStruct = BalanceStruct;

export const FungibleAssetStruct = v.strictObject({
  fungible: v.literal(true),
  type: CaipAssetTypeStruct,
  ...balance,
});
export const NonFungibleAssetStruct = v.strictObject({ fungible: v.literal(false), id: CaipAssetIdStruct });

/** An asset without the field `fungible` counts as non-fungible. */
export const AssetStruct = v.lazy((value) => {
  // Choosing one struct up front lets an error name a field of that kind. Null and values that are
  // not objects go to the fungible struct, which rejects them.
  const isNonFungible = typeof value === 'object' && value !== null && !(value as { fungible?: unknown }).fungible;
  return isNonFungible ? NonFungibleAssetStruct : FungibleAssetStruct;
});
