/*
 * Supplies the basic value schemas that the record schemas are built from, by wrapping the guards
 * of the primitives package and a recursive JSON check.
 */
import {
  type CaipAccountId,
  type CaipAssetId,
  type CaipAssetType,
  type CaipChainId,
  isCaipAccountId,
  isCaipAssetId,
  isCaipAssetType,
  isCaipChainId,
  type Json,
} from '@nembra/primitives';
import * as v from 'valibot';

export const UuidStruct = v.pipe(v.string(), v.uuid());
export const CaipChainIdStruct = v.custom<CaipChainId>(isCaipChainId);
export const CaipAccountIdStruct = v.custom<CaipAccountId>(isCaipAccountId);
export const CaipAssetTypeStruct = v.custom<CaipAssetType>(isCaipAssetType);
export const CaipAssetIdStruct = v.custom<CaipAssetId>(isCaipAssetId);
export const JsonStruct = v.custom<Json>(isJson);
export const JsonRecordStruct = v.record(v.string(), JsonStruct);

/** Accepts one of the values of a table. */
export function oneOf<Table extends Record<string, string>>(table: Table) {
  return v.picklist(Object.values(table) as Table[keyof Table][]);
}

function isJson(value: unknown): boolean {
  // `Number.isFinite` is false for NaN and the infinities, which JSON cannot express, and for
  // values that are not numbers.
  if (value === null || ['string', 'boolean'].includes(typeof value) || Number.isFinite(value)) return true;
  if (Array.isArray(value)) return value.every(isJson);
  // A property set to `undefined` makes the whole object fail.
  return typeof value === 'object' && isPlain(value) && Object.values(value).every(isJson);
}

/**
 * Class instances such as a Date or a Map are refused, since JSON would not bring them back
 * unchanged.
 */
function isPlain(value: object): boolean {
  const prototype = Object.getPrototypeOf(value);
  return prototype === null || prototype === Object.prototype;
}
