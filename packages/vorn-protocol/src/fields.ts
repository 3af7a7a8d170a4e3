import {
  cleanLabel,
  type Hex,
  isEthAddress,
  isPositiveDecimal,
  isPrice,
  isSafeChainId,
  isTimeMs,
  readAmount,
} from '@nembra/primitives';
import { invalidVornField } from './VornApiError';

const LONGEST_TEXT = 2000;

export type VornFieldReader<Value> = (value: unknown, label: string) => Value;

export const isAbsent = (value: unknown): value is null | undefined => value === undefined || value === null;
export const isPositiveInteger = (value: unknown): value is number => Number.isSafeInteger(value) && Number(value) > 0;
/**
 * A valid address of an account or a contract. A wrong checksum means a typing error, and the zero address has no
 * owner.
 */
export const isVornAddress = (value: unknown): value is Hex => isEthAddress(value) && /^0x0*[^0]/.test(value);
export const isHash = (value: unknown): value is Hex => matches(value, /^0x[0-9a-fA-F]{64}$/);

export const requireVornObject = reader(
  (value): value is Record<string, unknown> => typeof value === 'object' && value !== null && !Array.isArray(value),
);
export const requireVornList = reader((value): value is unknown[] => Array.isArray(value));
/** A string that is not blank. */
export const requireVornString = reader((value) => matches(value, /\S/));
/** A name or a symbol to show. */
export const requireVornLabel: VornFieldReader<string> = (value, label) =>
  requireVornString(cleanLabel(requireVornString(value, label)), label);
/** A text of a few sentences to show. */
export const requireVornText: VornFieldReader<string> = (value, label) =>
  requireVornString(cleanLabel(requireVornString(value, label), LONGEST_TEXT), label);
export const requireVornBoolean = reader((value) => typeof value === 'boolean');
export const requireVornChainId = reader((value): value is number => typeof value === 'number' && isSafeChainId(value));
export const requireVornAddress = reader(isVornAddress);
export const requireVornHash = reader(isHash);
/** Identifies the accounting period of a response. */
export const requireVornBusinessEpoch = reader((value) => matches(value, /^[\w.:-]{1,64}$/));
/** Days since 1970. */
export const requireVornDayNumber = wholeNumberUpTo(3_000_000);
/** An amount in a token's smallest unit, as decimal digits. */
export const requireVornRawAmount = reader(
  (value): value is string => matches(value, /^\d+$/) && readAmount(value) !== undefined,
);
/** A raw amount above zero. */
export const requireVornPositiveAmount = reader(
  (value): value is string => matches(value, /^\d+$/) && Boolean(readAmount(value)),
);
/** A raw amount that may be negative. */
export const requireVornSignedAmount = reader(
  (value): value is string => matches(value, /^-?\d+$/) && readAmount(value.replace('-', '')) !== undefined,
);
export const requireVornPrice = reader((value): value is string => isPositiveDecimal(value) && isPrice(Number(value)));
export const requireVornWholeNumber = wholeNumberUpTo(Number.MAX_SAFE_INTEGER);
export const requireVornDecimals = wholeNumberUpTo(36);
export const requireVornBasisPoints = wholeNumberUpTo(10_000);
export const requireVornDateTime = reader(isDateTime);

/** Accepts ISO 8601 times with a time zone: without one, the time would differ between phones. */
export function isDateTime(value: unknown): value is string {
  return matches(value, /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d(\.\d+)?(Z|[+-]\d\d:\d\d)$/) && isTimeMs(Date.parse(value));
}

export function readOptional<Value>(read: VornFieldReader<Value>, value: unknown, label: string): Value | undefined {
  return isAbsent(value) ? undefined : read(value, label);
}

/** Reads the fields of one record. Errors name the record and the field. */
export function fieldsOf(value: unknown, label: string) {
  const data = requireVornObject(value, label);
  return {
    data,
    required: <Value>(name: string, read: VornFieldReader<Value>) => read(data[name], `${label} ${name}`),
    optional: <Value>(name: string, read: VornFieldReader<Value>) => readOptional(read, data[name], `${label} ${name}`),
  };
}

function reader<Value>(qualifies: (value: unknown) => value is Value): VornFieldReader<Value> {
  return (value, label) => {
    if (!qualifies(value)) throw invalidVornField(label);
    return value;
  };
}

function wholeNumberUpTo(most: number): VornFieldReader<number> {
  return reader((value): value is number => Number.isInteger(value) && Number(value) >= 0 && Number(value) <= most);
}

function matches(value: unknown, pattern: RegExp): value is string {
  return typeof value === 'string' && pattern.test(value);
}
