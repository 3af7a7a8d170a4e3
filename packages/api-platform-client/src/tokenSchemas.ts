import {
  AddressSchema,
  AssetIdSchema,
  CountSchema,
  DecimalsSchema,
  detail,
  LabelSchema,
  usableEntries,
} from '@nembra/primitives';
import * as v from 'valibot';

const description = {
  symbol: LabelSchema,
  name: detail(LabelSchema),
  decimals: DecimalsSchema,
  iconUrl: detail(v.pipe(v.string(), v.regex(/^https?:\/\//))),
  aggregators: detail(usableEntries(LabelSchema)),
  occurrences: detail(CountSchema),
};

export const TokenMetadataSchema = v.object({ address: AddressSchema, ...description });
export type TokenMetadata = v.InferOutput<typeof TokenMetadataSchema>;

export const TokenAssetSchema = v.object({ assetId: AssetIdSchema, ...description });
export type TokenAsset = v.InferOutput<typeof TokenAssetSchema>;
