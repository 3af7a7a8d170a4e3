import { type CaipAssetType, type Hex, isCaipAssetType, resemblesAddress } from '@nembra/primitives';
import * as v from 'valibot';

export function isValidDecimals(decimals: unknown): decimals is number {
  return typeof decimals === 'number' && Number.isInteger(decimals) && decimals >= 0 && decimals <= 255;
}

/** Anybody can name a token. Hidden characters could make it pass for another, or turn the amount beside it round. */
export function cleanLabel(text: string): string {
  return text
    .replace(/[\p{Cc}\p{Cf}]/gu, '')
    .trim()
    .slice(0, 100);
}

/** A detail that is absent where it cannot be used. */
export const detail = <Value>(schema: v.GenericSchema<unknown, Value>) => v.fallback(v.optional(schema), undefined);

/** A list without the entries that cannot be used: one odd token must not hide all others. */
export const usableEntries = <Entry>(schema: v.GenericSchema<unknown, Entry>) =>
  v.pipe(
    v.array(detail(schema)),
    v.transform((entries) => entries.filter((entry): entry is Entry => entry !== undefined)),
  );

export const AddressSchema = v.custom<Hex>((value) => typeof value === 'string' && resemblesAddress(value));
export const AssetIdSchema = v.custom<CaipAssetType>(isCaipAssetType);
export const DecimalsSchema = v.custom<number>(isValidDecimals);
export const LabelSchema = v.pipe(v.string(), v.transform(cleanLabel), v.nonEmpty());

const description = {
  symbol: LabelSchema,
  name: detail(LabelSchema),
  decimals: DecimalsSchema,
  iconUrl: detail(v.pipe(v.string(), v.regex(/^https?:\/\//))),
  aggregators: detail(v.array(v.string())),
  occurrences: detail(v.number()),
};

export const TokenMetadataSchema = v.object({ address: AddressSchema, ...description });
export type TokenMetadata = v.InferOutput<typeof TokenMetadataSchema>;

export const TokenAssetSchema = v.object({ assetId: AssetIdSchema, ...description });
export type TokenAsset = v.InferOutput<typeof TokenAssetSchema>;
