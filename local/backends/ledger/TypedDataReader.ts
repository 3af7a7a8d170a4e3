/*
 * Rebuilds EIP-712 data from a flat stream. Type definitions come first through `define` and
 * `addField`; then `begin` opens the domain or the message, and its lists and values are queued in
 * order. `read` walks the types and takes one queued part for each list or plain value, so values
 * must arrive in the order of the fields. One reader serves one message.
 */
import { type Hex, hexToBigInt, pad, toHex } from 'viem';

type Field = { name: string; type: string };
type Part = { items: number } | { value: Uint8Array };

const KINDS = ['', 'int', 'uint', 'address', 'bool', 'string', 'bytes', 'bytes'];
const DOMAIN = 'EIP712Domain';

/** Assembles typed data from its definitions and values, which arrive one at a time. */
export class TypedDataReader {
  readonly #types: Record<string, Field[]> = {};
  readonly #parts: Record<string, Part[]> = {};
  #defined = '';
  #root = '';
  #rest = new Uint8Array();

  /** Whether values have arrived: later definitions then belong to the next message. */
  get hasValues(): boolean {
    return this.#root !== '';
  }

  define(name: string): void {
    this.#defined = name;
    this.#types[name] = [];
  }

  addField(bytes: Uint8Array): void {
    let place = 0;
    const next = () => bytes[place++]!;
    const text = () => {
      const length = next();
      place += length;
      return new TextDecoder().decode(bytes.subarray(place - length, place));
    };
    // The low four bits choose the kind, 0x40 announces a size and 0x80 array levels. The bytes
    // c2, 20, 01, 00 in hex give `uint` + 32 * 8 + `[]`, that is `uint256[]`; the field's name
    // follows.
    const description = next();
    const kind = description & 0x0f;
    let type = kind === 0 ? text() : KINDS[kind]!;
    if (description & 0x40) type += kind === 6 ? next() : next() * 8;
    if (description & 0x80) {
      const levels = next();
      for (let level = 0; level < levels; level++) type += next() === 1 ? `[${next()}]` : '[]';
    }
    this.#types[this.#defined]!.push({ type, name: text() });
  }

  begin(name: string): void {
    // The struct begun last becomes the primary type, so the domain has to come before the
    // message.
    this.#root = name;
    this.#parts[name] = [];
  }

  addList(items: number): void {
    this.#parts[this.#root]!.push({ items });
  }

  /** Adds a piece of a value. A long value arrives in pieces, the first one with its length. */
  addValue(bytes: Uint8Array, isLast: boolean): void {
    this.#rest = Uint8Array.from([...this.#rest, ...bytes]);
    if (!isLast) return;
    const [high = 0, low = 0, ...value] = this.#rest;
    if (value.length !== high * 256 + low) throw new Error('A value has another length than it says');
    this.#parts[this.#root]!.push({ value: Uint8Array.from(value) });
    this.#rest = new Uint8Array();
  }

  read() {
    const read = (type: string) => this.#build(type, (this.#parts[type] ?? []).values()) as Record<string, unknown>;
    return { types: this.#types, domain: read(DOMAIN), primaryType: this.#root, message: read(this.#root) };
  }

  #build(type: string, parts: Iterator<Part>): unknown {
    const fields = this.#types[type];
    // A struct takes no part of its own; its fields draw from the same iterator, depth first.
    if (fields) return Object.fromEntries(fields.map((field) => [field.name, this.#build(field.type, parts)]));
    const part = parts.next().value as Part | undefined;
    if (!part) throw new Error('A value is missing');
    // The greedy match strips the last bracket, which is the outer level: `uint8[2][]` is a list
    // of `uint8[2]`.
    const list = /^(.*)\[\d*\]$/.exec(type);
    if (list && 'items' in part) return Array.from({ length: part.items }, () => this.#build(list[1]!, parts));
    if (!('value' in part)) throw new Error('A list came where a value belongs');
    return readValue(type, part.value);
  }
}

function readValue(type: string, bytes: Uint8Array): unknown {
  const hex: Hex = bytes.length > 0 ? toHex(bytes) : '0x';
  if (type === 'string') return new TextDecoder().decode(bytes);
  if (type === 'bool') return bytes.at(-1) === 1;
  if (type === 'address') return pad(hex, { size: 20 });
  if (type === 'bytes') return hex;
  if (type.startsWith('bytes')) return pad(hex, { size: Number(type.slice(5)), dir: 'right' });
  const size = Number(/\d+$/.exec(type)![0]) / 8;
  // Only a value of full width is read as signed: for `int256`, a single byte ff is 255, while 32
  // of them are -1.
  const isSigned = type.startsWith('int') && bytes.length === size;
  return bytes.length === 0 ? 0n : hexToBigInt(hex, { signed: isSigned, size });
}
