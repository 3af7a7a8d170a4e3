import { concatBytes } from '@noble/hashes/utils';

/** Writes values in the network's binary format (XDR), where each takes a multiple of four bytes. */
export class XdrWriter {
  readonly #parts: Uint8Array[] = [];

  number(value: number): this {
    const bytes = new Uint8Array(4);
    new DataView(bytes.buffer).setInt32(0, value);
    return this.bytes(bytes);
  }

  long(value: bigint): this {
    const bytes = new Uint8Array(8);
    new DataView(bytes.buffer).setBigInt64(0, value);
    return this.bytes(bytes);
  }

  /** Writes the bytes without a length. */
  bytes(bytes: Uint8Array): this {
    this.#parts.push(bytes);
    return this;
  }

  /** Writes the bytes after their length. */
  sized(bytes: Uint8Array): this {
    return this.number(bytes.length)
      .bytes(bytes)
      .bytes(new Uint8Array(paddingOf(bytes.length)));
  }

  finish = (): Uint8Array => concatBytes(...this.#parts);
}

/** Reads values in order, and throws at the end of the data. */
export class XdrReader {
  #place = 0;

  constructor(readonly source: Uint8Array) {}

  get place(): number {
    return this.#place;
  }
  get isAtEnd(): boolean {
    return this.#place === this.source.length;
  }

  number = (): number => viewOf(this.bytes(4)).getInt32(0);
  long = (): bigint => viewOf(this.bytes(8)).getBigInt64(0);

  bytes(length: number): Uint8Array {
    const end = this.#place + length;
    if (length < 0 || end > this.source.length) throw new Error('The transaction ends too early');
    const bytes = this.source.slice(this.#place, end);
    this.#place = end;
    return bytes;
  }

  sized(longest: number): Uint8Array {
    const length = this.number();
    if (length > longest) throw new Error('A part of the transaction is too long');
    const bytes = this.bytes(length);
    if (this.bytes(paddingOf(length)).some((byte) => byte !== 0))
      throw new Error('There is something between the parts');
    return bytes;
  }

  /** Whether an optional value follows. */
  has(): boolean {
    const flag = this.number();
    if (flag !== 0 && flag !== 1) throw new Error('Neither there nor missing');
    return flag === 1;
  }
}

const paddingOf = (length: number) => (4 - (length % 4)) % 4;
const viewOf = (bytes: Uint8Array) => new DataView(bytes.buffer, bytes.byteOffset);
