import type { Hex } from '@nembra/primitives';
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

/** What is signed for typed data: a list of named values for V1, an EIP-712 record for V3 and V4. */
export function hashTypedMessage(data: TypedMessageToSign['data'], version: TypedMessageVersion): Hex {
  if (version === 'V1') return hashLegacyValues(data);
  const { types, domain = {}, primaryType, message } = data as unknown as TypedData;
  if (!types || !primaryType || !message) throw invalid('Typed data needs types, a primary type and a message');
  const allTypes = { EIP712Domain: DOMAIN_FIELDS.filter(({ name }) => domain[name] !== undefined), ...types };
  const encode = (type: string, value: Struct) => hashStruct({ type, value, types: allTypes, version });
  const parts: Hex[] = ['0x1901', encode('EIP712Domain', domain)];
  if (primaryType !== 'EIP712Domain') parts.push(encode(primaryType, message));
  return keccak256(concat(parts));
}

type Encoding = { type: string; types: Types; version: TypedMessageVersion };

function hashStruct({ value, ...encoding }: Encoding & { value: Struct }): Hex {
  const { type, types } = encoding;
  if (!types[type]) throw invalid(`Typed data does not tell what ${type} is`);
  const fields = types[type].map((field) => encodeField({ ...encoding, type: field.type, value: value[field.name] }));
  return keccak256(concat([keccak256(stringToHex(describeType(type, types))), ...fields]));
}

/** One field as 32 bytes. */
function encodeField({ value, ...encoding }: Encoding & { value: unknown }): Hex {
  const { type, types, version } = encoding;
  const list = /^(.*)\[(\d*)\]$/.exec(type);
  if (list) return encodeList({ ...encoding, type: list[1]!, value, length: list[2]! });
  if (types[type]) {
    // V4 lets a record end a chain of its own kind, such as a person without a known parent.
    if (version === 'V4' && (value === null || value === undefined)) return pad('0x', { size: 32 });
    if (typeof value !== 'object' || value === null) throw invalid(`Typed data lacks a value of type ${type}`);
    return hashStruct({ ...encoding, value: value as Struct });
  }
  if (value === null || value === undefined) throw invalid(`Typed data lacks a value of type ${type}`);
  if (type === 'string') return keccak256(stringToHex(String(value)));
  if (type === 'bytes') return keccak256(toBytesValue(value));
  return encodeAbiParameters([{ type }], [toAbiValue(type, value)]);
}

function encodeList({ value, length, ...encoding }: Encoding & { value: unknown; length: string }): Hex {
  if (encoding.version === 'V3') throw invalid('Typed data of version V3 has no lists: use V4');
  if (!Array.isArray(value) || (length !== '' && value.length !== Number(length))) {
    throw invalid(`Typed data lacks a list of type ${encoding.type}[${length}]`);
  }
  return keccak256(concat(value.map((item) => encodeField({ ...encoding, value: item }))));
}

/** "Mail(Person from,string text)Person(string name)": the type, then all that it uses in alphabetical order. */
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
  const list = /^(.*)\[\d*\]$/.exec(type);
  if (list && Array.isArray(value)) return value.map((item) => toLegacyValue(list[1]!, item));
  if (type === 'bytes' && typeof value === 'string' && !isHex(value)) return stringToHex(value);
  return toAbiValue(type, value);
}

function toAbiValue(type: string, value: unknown): unknown {
  if (/^u?int/.test(type)) return toInteger(value);
  // Who writes an address in a mixture of cases has not always minded its checksum.
  if (type === 'address' && typeof value === 'string') return value.toLowerCase();
  return value;
}

function toInteger(value: unknown): bigint {
  // A larger number has lost its last digits already, and another amount would be signed than was meant.
  const isExact = typeof value === 'bigint' || Number.isSafeInteger(value) || typeof value === 'string';
  if (!isExact || String(value).trim() === '') throw invalid('Typed data holds a number that is not exact');
  return BigInt(value as string | number | bigint);
}

function toBytesValue(value: unknown): Hex {
  if (!isHex(value) || value.length % 2 !== 0) throw invalid('Typed data holds bytes that are not hexadecimal');
  return value;
}

function invalid(message: string): KeyringControllerError {
  return new KeyringControllerError(message, 'invalid-request');
}
