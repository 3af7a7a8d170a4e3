import { toSignedInteger, withDomainType } from '@nembra/keyring-controller';
import type { TypedData, ValueEntry, ValueTree } from './types';

/**
 * Typed data as they are signed: made from their types, as the signer does it, so a field that is not signed is not in
 * here. A whole number stands in decimal digits, however the page wrote it. Fails for what cannot be signed.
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
  // Version 4 lets a record be absent.
  if (types[type]) return { type, value: value ? readRecord(type, value, types) : undefined };
  return { type, value: /^u?int\d*$/.test(type) ? String(toSignedInteger(value)) : (value as string | boolean) };
}

/** How many rows it takes to show it all. */
export function countEntries(tree: ValueTree): number {
  return Object.values(tree).reduce(
    (count, { value }) => count + 1 + (typeof value === 'object' ? countEntries(value) : 0),
    0,
  );
}
