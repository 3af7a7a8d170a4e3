/*
 * Walks over the types and then over the values, and yields one command after the other. The order
 * carries meaning: all types are defined before the first value, the domain comes before the
 * message, and values follow the field order of their type without field names. An unknown type, a
 * missing field or a value that is too long throws while the generator is being read, so a caller
 * that must not send half a description has to read it to the end first.
 */
import { toSignedInteger } from '@nembra/keyring-controller';
import { hexToBytes, utf8ToBytes } from '@noble/hashes/utils';
import type { LedgerTypedData } from '../types';

export type TypedDataCommand = { ins: number; p1?: number; p2: number; data: Uint8Array };

const DEFINE = 0x1a;
const FILL = 0x1c;
const NAME = 0x00;
const LIST = 0x0f;
const FIELD = 0xff;
const MOST_BYTES = 255;
const DOMAIN = 'EIP712Domain';

/**
 * The commands with which the device can show and hash typed data itself: first the types, then the values in order.
 */
export function* describeTypedData({
  types,
  domain,
  primaryType,
  message,
}: LedgerTypedData): Generator<TypedDataCommand> {
  for (const [name, fields] of Object.entries(types).sort(([left], [right]) => (left < right ? -1 : 1))) {
    yield { ins: DEFINE, p2: NAME, data: utf8ToBytes(name) };
    for (const field of fields) yield { ins: DEFINE, p2: FIELD, data: describeField(field, types) };
  }
  const roots: [string, unknown][] = [[DOMAIN, domain]];
  // If the domain itself is the primary type, its values are already covered and no message
  // follows.
  if (primaryType !== DOMAIN) roots.push([primaryType, message]);
  for (const [name, value] of roots) {
    yield { ins: FILL, p2: NAME, data: utf8ToBytes(name) };
    yield* fill(name, value, types);
  }
}

function describeField({ name, type }: { name: string; type: string }, types: LedgerTypedData['types']): Uint8Array {
  const base = type.replace(/\[.*$/, '');
  const levels = [...type.slice(base.length).matchAll(/\[(\d*)\]/g)].map(([, size]) => size);
  const { kind, size } = Object.hasOwn(types, base) ? { kind: 0, size: undefined } : readBaseType(base);
  // The first byte holds the kind, plus 0x40 if a size follows and 0x80 for a list. `uint8[2][]`
  // named `a` gives `c2 01 02 01 02 00 01 61`: flags and kind, size 1, two levels, a fixed level
  // of 2, an open level, then the name with its length.
  return Uint8Array.from([
    (levels.length > 0 ? 0x80 : 0) | (size === undefined ? 0 : 0x40) | kind,
    ...(kind === 0 ? withLength(base) : []),
    ...(size === undefined ? [] : [size]),
    ...(levels.length > 0 ? [levels.length] : []),
    ...levels.flatMap((items) => (items ? [1, toByte(Number(items))] : [0])),
    ...withLength(name),
  ]);
}

const KINDS: Readonly<Record<string, number>> = { int: 1, uint: 2, address: 3, bool: 4, string: 5 };

/** The byte size of a number type or a fixed-size bytes type. */
function readBaseType(type: string): { kind: number; size?: number } {
  const [, name = '', digits] = /^([a-z]+)(\d*)$/.exec(type) ?? [];
  if (name === 'bytes') return digits ? { kind: 6, size: Number(digits) } : { kind: 7 };
  const kind = Object.hasOwn(KINDS, name) ? KINDS[name]! : undefined;
  if (kind === undefined) throw notFitting();
  // Number types count bits, and a plain `uint` or `int` means 256, which makes 32 bytes. For
  // `bytes32` above, the digits already are bytes.
  return kind <= 2 ? { kind, size: Number(digits || 256) / 8 } : { kind };
}

function* fill(type: string, value: unknown, types: LedgerTypedData['types']): Generator<TypedDataCommand> {
  if (Object.hasOwn(types, type)) {
    if (typeof value !== 'object' || value === null) throw notFitting();
    for (const field of types[type]!) {
      if (!Object.hasOwn(value, field.name)) throw notFitting();
      yield* fill(field.type, (value as Record<string, unknown>)[field.name], types);
    }
    return;
  }
  // The greedy match takes off the last pair of brackets, which is the outermost list:
  // `uint8[2][3]` is a list of `uint8[2]` items.
  const list = /^(.*)\[\d*\]$/.exec(type);
  if (list) {
    if (!Array.isArray(value)) throw notFitting();
    yield { ins: FILL, p2: LIST, data: Uint8Array.of(toByte(value.length)) };
    for (const item of value) yield* fill(list[1]!, item, types);
    return;
  }
  const bytes = toBytes(type, value);
  if (bytes.length > 0xffff) throw notFitting();
  const whole = Uint8Array.from([bytes.length >> 8, bytes.length & 0xff, ...bytes]);
  for (let start = 0; start < whole.length; start += MOST_BYTES) {
    // The two length bytes belong to the first chunk. A value of 300 bytes makes 302: 255 with
    // `p1` 1, then 47 with `p1` 0. An empty value still sends its two zero bytes.
    const isLast = start + MOST_BYTES >= whole.length;
    yield { ins: FILL, p1: isLast ? 0 : 1, p2: FIELD, data: whole.slice(start, start + MOST_BYTES) };
  }
}

function toBytes(type: string, value: unknown): Uint8Array {
  if (type === 'string' && typeof value === 'string') return utf8ToBytes(value);
  if (type === 'bool' && typeof value === 'boolean') return Uint8Array.of(value ? 1 : 0);
  if (/^u?int/.test(type)) return toNumberBytes(toSignedInteger(value), readBaseType(type).size!);
  const isBytes = typeof value === 'string' && /^0x([0-9a-f]{2})*$/i.test(value);
  if (isBytes && (type === 'address' || type.startsWith('bytes'))) return hexToBytes(value.slice(2));
  throw notFitting();
}

function toNumberBytes(value: bigint, size: number): Uint8Array {
  // Negative values become two's complement: -2 as `int16` is `fffe`.
  return hexToBytes(
    BigInt.asUintN(size * 8, value)
      .toString(16)
      .padStart(size * 2, '0'),
  );
}

function withLength(text: string): number[] {
  const bytes = utf8ToBytes(text);
  return [toByte(bytes.length), ...bytes];
}

function toByte(value: number): number {
  // Storing 256 in a byte array would silently give 0, so a number that is too large is refused.
  if (value > 0xff) throw notFitting();
  return value;
}

function notFitting(): Error {
  return new Error('A Ledger cannot show this typed data');
}
