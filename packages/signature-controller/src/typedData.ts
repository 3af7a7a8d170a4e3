import { hashTypedMessage, type TypedMessageVersion } from '@nembra/keyring-controller';
import { type Hex, isSafeChainId, type Json, rpcErrors, toErrorMessage } from '@nembra/primitives';
import * as v from 'valibot';
import { countEntries, keepSigned, readTypedData } from './readTypedData';
import type { TypedData, TypedDataField } from './types';

// Both limits are far above real requests. Larger data would block the thread while they are hashed or shown.
const MOST_LETTERS = 2_000_000;
const MOST_FIELDS = 256;
// The limits for nested structs on the screen. A listing of thirty orders has about a thousand entries.
const MOST_ENTRIES = 1_000;
const MOST_DRAWN_LETTERS = 200_000;

const JsonSchema = v.custom<Json>((value) => value !== undefined);
const MemberSchema = v.object({ name: v.string(), type: v.string() });
const FieldsSchema = v.pipe(
  v.array(v.object({ ...MemberSchema.entries, value: JsonSchema })),
  v.nonEmpty(),
  v.maxLength(MOST_FIELDS),
);
// Some libraries leave out empty objects.
const ValuesSchema = v.pipe(v.optional(v.unknown(), {}), v.record(v.string(), JsonSchema));
const TypedDataSchema = v.object({
  types: v.record(v.string(), v.array(MemberSchema)),
  primaryType: v.string(),
  domain: ValuesSchema,
  message: ValuesSchema,
});

export function parseTypedDataFields(data: unknown): TypedDataField[] {
  const fields = parse(FieldsSchema, data);
  assertSignable(fields, 'V1');
  return fields;
}

/** The signed part of the data. Throws for data of another chain than the one that the user is shown. */
export function parseTypedData(data: unknown, chainId: Hex, version: Exclude<TypedMessageVersion, 'V1'>): TypedData {
  const typedData = parse(TypedDataSchema, data);
  if (!Object.hasOwn(typedData.types, typedData.primaryType)) {
    throw rpcErrors.invalidParams('The typed data do not define their primary type.');
  }
  assertChain(typedData.domain.chainId, chainId);
  assertSignable(typedData, version);
  const signed = keepSigned(typedData);
  // Bridged tokens name their chain in the salt. A random salt is far too large for a chain id.
  const { chainId: signedChainId, salt } = signed.domain;
  if ((signedChainId ?? null) === null && isSafeChainId(salt)) assertChain(salt, chainId);
  assertReadable(signed);
  return signed;
}

function assertChain(named: Json | undefined, chainId: Hex): void {
  if (named === undefined || named === null || Number(named) === Number(chainId)) return;
  throw rpcErrors.invalidParams(`Provided chainId "${named}" must match the active chainId "${Number(chainId)}"`);
}

/** Refuses data that no screen can show, and fields that the types do not describe. */
function assertReadable(data: TypedData): void {
  const drawn = readTypedData(data);
  const entryCount = countEntries(drawn.domain) + countEntries(drawn.message);
  if (entryCount > MOST_ENTRIES || JSON.stringify(drawn).length > MOST_DRAWN_LETTERS) {
    throw rpcErrors.invalidParams('The typed data are too much to be shown.');
  }
}

/** Refuses values that do not match their types. It uses the signer's own check, so that both always agree. */
function assertSignable(data: TypedData | TypedDataField[], version: TypedMessageVersion): void {
  try {
    hashTypedMessage(data, version);
  } catch (error) {
    throw rpcErrors.invalidParams(toErrorMessage(error));
  }
}

// Always copies the data, so that a later change by the caller does not affect what is signed.
function parse<Schema extends v.GenericSchema>(schema: Schema, data: unknown): v.InferOutput<Schema> {
  try {
    const text = typeof data === 'string' ? data : JSON.stringify(data);
    if (text.length <= MOST_LETTERS) return v.parse(schema, JSON.parse(text));
  } catch {
    throw rpcErrors.invalidParams('The typed data are not well formed.');
  }
  throw rpcErrors.invalidParams('The typed data are too long.');
}
