import { createHash } from 'node:crypto';
import { base32nopad } from '@scure/base';

/** A file, or a folder of files by name. */
export type Content = string | Uint8Array | { [name: string]: Content };

const RAW = 0x55;
const FOLDER = 0x70;

/** Computes the content's CID (version 1, each file as one block), under which the gateway serves it. */
export function cidOf(content: Content): string {
  return `b${base32nopad.encode(toNode(content).cid).toLowerCase()}`;
}

export function isFile(content: Content): content is string | Uint8Array {
  return typeof content === 'string' || content instanceof Uint8Array;
}

function toNode(content: Content): { cid: Buffer; size: number } {
  if (isFile(content)) return { cid: toCid(RAW, Buffer.from(content)), size: Buffer.byteLength(content) };
  const links = Object.keys(content)
    .sort()
    .map((name) => ({ name, ...toNode(content[name]!) }));
  const block = Buffer.concat([
    ...links.map(({ cid, name, size }) =>
      field(2, Buffer.concat([field(1, cid), field(2, Buffer.from(name)), field(3, size)])),
    ),
    // The node type 1 is a folder.
    field(1, field(1, 1)),
  ]);
  return { cid: toCid(FOLDER, block), size: links.reduce((sum, { size }) => sum + size, block.length) };
}

function toCid(codec: number, block: Buffer): Buffer {
  const sha256 = [0x12, 32];
  return Buffer.from([1, codec, ...sha256, ...createHash('sha256').update(block).digest()]);
}

/** Encodes a protocol buffer field. */
function field(number: number, value: Buffer | number): Buffer {
  if (typeof value === 'number') return Buffer.from([number << 3, ...varint(value)]);
  return Buffer.concat([Buffer.from([(number << 3) | 2, ...varint(value.length)]), value]);
}

function varint(value: number): number[] {
  return value < 128 ? [value] : [(value & 127) | 128, ...varint(value >>> 7)];
}
