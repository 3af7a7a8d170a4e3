import { concatBytes } from '@noble/hashes/utils';

/** The values of each field of a message: integers, or bytes. */
export type Message = Map<number, (bigint | Uint8Array)[]>;

const VARINT = 0;
const BYTES = 2;

/** Throws for an invalid message, and for field types that the network's transactions do not use. */
export function readMessage(bytes: Uint8Array): Message {
  const message: Message = new Map();
  let place = 0;
  const readVarint = (): bigint => {
    let value = 0n;
    for (let shift = 0n; shift < 70n; shift += 7n) {
      const byte = bytes[place++];
      if (byte === undefined) break;
      value |= BigInt(byte & 127) << shift;
      if (byte < 128) return BigInt.asIntN(64, value);
    }
    throw new Error('A number has no end');
  };
  while (place < bytes.length) {
    const tag = readVarint();
    // The network uses only 32 bits of the tag, and would read another field here.
    if (tag < 8n || tag >= 2n ** 32n) throw new Error('A field without a number');
    const kind = Number(tag & 7n);
    if (kind !== VARINT && kind !== BYTES) throw new Error('A field of an unknown kind');
    let value: bigint | Uint8Array = readVarint();
    if (kind === BYTES) {
      const end = place + Number(value);
      if (value < 0n || end > bytes.length) throw new Error('A field is longer than the message');
      value = bytes.slice(place, end);
      place = end;
    }
    const field = Number(tag >> 3n);
    message.set(field, [...(message.get(field) ?? []), value]);
  }
  return message;
}

/** Writes the fields in the order of their numbers, like the network's own software. Empty values are left out. */
export function writeMessage(fields: Record<number, bigint | Uint8Array | undefined>): Uint8Array {
  const isSomething = (value: bigint | Uint8Array) => (typeof value === 'bigint' ? value !== 0n : value.length > 0);
  const entries = Object.entries(fields).flatMap(([field, value]): [number, (bigint | Uint8Array)[]][] =>
    value !== undefined && isSomething(value) ? [[Number(field), [value]]] : [],
  );
  return writeFields(new Map(entries));
}

export function writeFields(message: Message): Uint8Array {
  const parts = [...message]
    .sort(([a], [b]) => a - b)
    .flatMap(([field, values]) =>
      values.flatMap((value) =>
        typeof value === 'bigint'
          ? [writeVarint(BigInt((field << 3) | VARINT)), writeVarint(value)]
          : [writeVarint(BigInt((field << 3) | BYTES)), writeVarint(BigInt(value.length)), value],
      ),
    );
  return concatBytes(...parts);
}

function writeVarint(value: bigint): Uint8Array {
  const bytes: number[] = [];
  let left = BigInt.asUintN(64, value);
  while (left > 127n) {
    bytes.push(Number(left & 127n) | 128);
    left >>= 7n;
  }
  return Uint8Array.from([...bytes, Number(left)]);
}

/** Refuses a repeated field, which the network and this parser could read differently. */
function readOne(message: Message, field: number): bigint | Uint8Array | undefined {
  const [value, ...others] = message.get(field) ?? [];
  if (others.length > 0) throw new Error('A field comes twice');
  return value;
}

export function readNumber(message: Message, field: number): bigint {
  const value = readOne(message, field) ?? 0n;
  if (typeof value !== 'bigint') throw new Error('Expected a number');
  return value;
}

export function readBytes(message: Message, field: number): Uint8Array {
  const value = readOne(message, field) ?? new Uint8Array();
  if (typeof value === 'bigint') throw new Error('Expected bytes');
  return value;
}
