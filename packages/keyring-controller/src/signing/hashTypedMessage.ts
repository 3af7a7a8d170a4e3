import { type Hex, readAmount, resemblesAddress } from '@nembra/primitives';
import { concat, encodeAbiParameters, encodePacked, isHex, keccak256, pad, stringToHex } from 'viem/utils';
import { KeyringControllerError } from '../errors';
import type { TypedMessageToSign, TypedMessageVersion } from '../types';

type Field = { name: string; type: string };
type Struct = Record<string, unknown>;
type Types = Record<string, Field[]>;
type TypedData = { types: Types; domain: Struct; primaryType: string; message: Struct };
type LegacyValue = { type: string; name: string; value: unknown };

const DOMAIN_FIELDS: Field[] = [
  { name: 'name', type: 'string' },
  { name: 'version', type: 'string' },
  { name: 'chainId', type: 'uint256' },
  { name: 'verifyingContract', type: 'address' },
  { name: 'salt', type: 'bytes32' },
];

// A page's typed data is hashed before the user is asked, so its size is limited: it must not block the app.
const MOST_TYPES = 100;
const MOST_LETTERS_OF_TYPES = 20_000;
const MOST_DEPTH = 64;
const MOST_VALUES = 20_000;

const TYPE_NAME = /^[^,()[\]]{1,100}$/;
const FIELD_TYPE = /^[^,()[\]]{1,100}(\[\d{0,9}\]){0,32}$/;

/**
 * The hash that is signed for typed data: a list of named values for V1, an EIP-712 struct for V3 and V4. A value that
 * does not fit its type is refused: after a conversion, something else would be signed than was shown.
 */
export function hashTypedMessage(data: TypedMessageToSign['data'], version: TypedMessageVersion): Hex {
  if (version === 'V1') return hashLegacyValues(data);
  const { types, domain = {}, primaryType, message } = data as unknown as TypedData;
  if (!types || !primaryType || !message) throw invalid('Typed data needs types, a primary type and a message');
  assertPlainTypes(types);
  const allTypes = withDomainType(types, domain);
  const work = { typeHashes: new Map<string, Hex>(), valueCount: 0 };
  const encode = (type: string, value: Struct) => hashStruct({ type, value, types: allTypes, version, depth: 0, work });
  const parts: Hex[] = ['0x1901', encode('EIP712Domain', domain)];
  if (primaryType !== 'EIP712Domain') parts.push(encode(primaryType, message));
  return keccak256(concat(parts));
}

/**
 * The types that are signed. If the page does not define the domain's type, it consists of the usual fields that the
 * domain has.
 */
export function withDomainType<Types>(types: Types, domain: object): Types & { EIP712Domain: Field[] } {
  const given = new Map(Object.entries(domain));
  return { EIP712Domain: DOMAIN_FIELDS.filter(({ name }) => (given.get(name) ?? null) !== null), ...types };
}

/**
 * The types are hashed as one text. Commas and brackets in names could make harmless fields look like the text of an
 * order, while the screen shows only a meaningless number.
 */
function assertPlainTypes(types: Types): void {
  if (Object.keys(types).length > MOST_TYPES || JSON.stringify(types).length > MOST_LETTERS_OF_TYPES) {
    throw invalid('Typed data has too many types');
  }
  for (const [typeName, fields] of Object.entries(types)) {
    if (!TYPE_NAME.test(typeName) || fields.some(({ name, type }) => name.includes(',') || !FIELD_TYPE.test(type))) {
      throw invalid('Typed data has a name that no type or field can have');
    }
    if (new Set(fields.map(({ name }) => name)).size < fields.length) throw invalid('Typed data names a field twice');
  }
}

type Encoding = {
  type: string;
  types: Types;
  version: TypedMessageVersion;
  depth: number;
  work: { typeHashes: Map<string, Hex>; valueCount: number };
};

function hashStruct({ value, ...encoding }: Encoding & { value: Struct }): Hex {
  const { type, types, work } = encoding;
  if (!types[type]) throw invalid(`Typed data does not tell what ${type} is`);
  // Skip inherited members such as "constructor": the page did not send them, and no screen shows them.
  const read = (name: string) => (Object.hasOwn(value, name) ? value[name] : undefined);
  const fields = types[type].map((field) => encodeField({ ...encoding, type: field.type, value: read(field.name) }));
  const typeHash = work.typeHashes.get(type) ?? keccak256(stringToHex(describeType(type, types)));
  work.typeHashes.set(type, typeHash);
  return keccak256(concat([typeHash, ...fields]));
}

/** Encodes one field as 32 bytes. */
function encodeField({ value, ...outer }: Encoding & { value: unknown }): Hex {
  const encoding = { ...outer, depth: outer.depth + 1 };
  const { type, types, version, depth, work } = encoding;
  if (depth > MOST_DEPTH || ++work.valueCount > MOST_VALUES) throw invalid('Typed data is too large');
  const list = /^(.*)\[(\d*)\]$/.exec(type);
  if (list) return encodeList({ ...encoding, type: list[1]!, value, length: list[2]! });
  if (types[type]) {
    // In V4 a struct can be absent, such as the unknown parent of a person.
    if (version === 'V4' && (value === null || value === undefined)) return pad('0x', { size: 32 });
    if (typeof value !== 'object' || value === null || Array.isArray(value))
      throw invalid(`Typed data lacks a value of type ${type}`);
    return hashStruct({ ...encoding, value: value as Struct });
  }
  if (value === null || value === undefined) throw invalid(`Typed data lacks a value of type ${type}`);
  const fitting = toAbiValue(type, value);
  if (type === 'string') return keccak256(stringToHex(fitting as string));
  if (type === 'bytes') return keccak256(fitting as Hex);
  return encodeAbiParameters([{ type }], [fitting]);
}

function encodeList({ value, length, ...encoding }: Encoding & { value: unknown; length: string }): Hex {
  if (encoding.version === 'V3') throw invalid('Typed data of version V3 has no lists: use V4');
  if (!Array.isArray(value) || (length !== '' && value.length !== Number(length))) {
    throw invalid(`Typed data lacks a list of type ${encoding.type}[${length}]`);
  }
  return keccak256(concat(value.map((item) => encodeField({ ...encoding, value: item }))));
}

/**
 * "Mail(Person from,string text)Person(string name)": the type, followed by all types that it uses in alphabetical
 * order.
 */
function describeType(type: string, types: Types): string {
  const used = new Set<string>();
  const collect = (name: string) => {
    if (!types[name] || used.has(name)) return;
    used.add(name);
    for (const field of types[name]) collect(field.type.replace(/\[.*$/, ''));
  };
  collect(type);
  used.delete(type);
  return [type, ...[...used].sort()]
    .map((name) => `${name}(${types[name]!.map((field) => `${field.type} ${field.name}`).join(',')})`)
    .join('');
}

function hashLegacyValues(data: TypedMessageToSign['data']): Hex {
  if (!Array.isArray(data) || data.length === 0) throw invalid('Typed data of version V1 is a list of values');
  const values = data as LegacyValue[];
  if (values.flatMap(({ value }) => value).length > MOST_VALUES) throw invalid('Typed data is too large');
  const names = values.map(({ type, name }) => `${type} ${name}`);
  const types = values.map(({ type }) => type);
  return keccak256(
    concat([
      keccak256(encodePacked(Array(names.length).fill('string'), names)),
      keccak256(
        encodePacked(
          types,
          values.map(({ type, value }) => toLegacyValue(type, value)),
        ),
      ),
    ]),
  );
}

function toLegacyValue(type: string, value: unknown): unknown {
  const [, itemType, length] = /^(\w+)\[(\d*)\]$/.exec(type) ?? [];
  if (itemType && Array.isArray(value) && (!length || value.length === Number(length))) {
    return value.map((item) => toLegacyValue(itemType, item));
  }
  if (type === 'bytes' && typeof value === 'string' && !isHex(value)) return stringToHex(value);
  return toAbiValue(type, value);
}

/** The ABI encoder checks the range of a number, the length of bytes and the format of an address. */
function toAbiValue(type: string, value: unknown): unknown {
  if (/^u?int\d{0,3}$/.test(type)) return toInteger(value);
  if (/^bytes\d{0,2}$/.test(type)) return toBytesValue(value);
  // Accept addresses with a wrong checksum or "0X", which the encoder would refuse.
  if (type === 'address' && typeof value === 'string' && resemblesAddress(value)) return value.toLowerCase();
  if ((type === 'string' && typeof value === 'string') || (type === 'bool' && typeof value === 'boolean')) return value;
  throw invalid(`Typed data holds a value that is no ${type}`);
}

/** Converts a value into the integer that is signed. */
export function toInteger(value: unknown): bigint {
  // A larger `number` has already lost digits, so the signed amount would be wrong.
  if (typeof value === 'bigint' || Number.isSafeInteger(value)) return BigInt(value as bigint | number);
  const isNegative = typeof value === 'string' && value.startsWith('-');
  const size = readAmount(isNegative ? value.slice(1) : value);
  if (size === undefined) throw invalid('Typed data holds a number that is not exact');
  return isNegative ? -size : size;
}

function toBytesValue(value: unknown): Hex {
  if (!isHex(value) || value.length % 2 !== 0) throw invalid('Typed data holds bytes that are not hexadecimal');
  return value;
}

function invalid(message: string): KeyringControllerError {
  return new KeyringControllerError(message, 'invalid-request');
}
