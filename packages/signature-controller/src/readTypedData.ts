import { toSignedInteger, withDomainType } from '@nembra/keyring-controller';
import type { Json } from '@nembra/primitives';
import type { TypedData, ValueEntry, ValueTree } from './types';

/**
 * Converts typed data to trees of the signed values. Like the signer, it follows the types, so fields that are not
 * signed are left out. Integers are decimal strings, in whatever form the dapp wrote them. Throws for data that
 * cannot be signed.
 */
export function readTypedData({ types, primaryType, domain, message }: TypedData): {
  domain: ValueTree;
  message: ValueTree;
} {
  const allTypes = withDomainType(types, domain);
  return {
    domain: readRecord('EIP712Domain', domain, allTypes),
    message: primaryType === 'EIP712Domain' ? {} : readRecord(primaryType, message, allTypes),
  };
}

type Types = TypedData['types'];

function readRecord(type: string, value: object, types: Types): ValueTree {
  return Object.fromEntries(
    (types[type] ?? []).map((field) => {
      const given = Object.hasOwn(value, field.name) ? value[field.name as never] : undefined;
      return [field.name, readValue(field.type, given, types)];
    }),
  );
}

function readValue(type: string, value: unknown, types: Types): ValueEntry {
  const itemType = /^(.*)\[\d*\]$/.exec(type)?.[1];
  if (itemType !== undefined) {
    const items = (value as unknown[]).map((item, index) => [index, readValue(itemType, item, types)]);
    return { type, value: Object.fromEntries(items) };
  }
  // In version 4 a struct may be missing.
  if (types[type]) return { type, value: value ? readRecord(type, value, types) : undefined };
  return { type, value: /^u?int\d*$/.test(type) ? String(toSignedInteger(value)) : (value as string | boolean) };
}

/** Removes fields that no type names, since readers of the data could believe that they are signed. */
export function keepSigned({ types, primaryType, domain, message }: TypedData): TypedData {
  const allTypes = withDomainType(types, domain);
  return {
    types,
    primaryType,
    domain: keepFields('EIP712Domain', domain, allTypes),
    message: primaryType === 'EIP712Domain' ? {} : keepFields(primaryType, message, allTypes),
  };
}

function keepFields(type: string, value: Record<string, Json>, types: Types): Record<string, Json> {
  const given = (types[type] ?? []).filter(({ name }) => Object.hasOwn(value, name));
  return Object.fromEntries(given.map((field) => [field.name, keepValue(field.type, value[field.name]!, types)]));
}

function keepValue(type: string, value: Json, types: Types): Json {
  const itemType = /^(.*)\[\d*\]$/.exec(type)?.[1];
  if (itemType !== undefined) return (value as Json[]).map((item) => keepValue(itemType, item, types));
  return types[type] && value ? keepFields(type, value as Record<string, Json>, types) : value;
}

/** The number of rows that show the whole tree. */
export function countEntries(tree: ValueTree): number {
  return Object.values(tree).reduce(
    (count, { value }) => count + 1 + (typeof value === 'object' ? countEntries(value) : 0),
    0,
  );
}
