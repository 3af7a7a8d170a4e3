import { encode } from 'cborg';
import { encodeBytewords } from './bytewords';
import { createFragmentChooser } from './chooseFragments';
import { crc32 } from './crc32';
import type { UniformResource } from './types';

const MIN_FRAGMENT_LENGTH = 10;

/**
 * Encodes a record as the texts of an animated QR code: a single text if it fits, else an endless sequence of parts.
 */
export class UREncoder {
  readonly #type: string;
  readonly #length: number;
  readonly #checksum: number;
  readonly #fragments: Uint8Array[];
  readonly #chooseFragments: ReturnType<typeof createFragmentChooser>;
  readonly #single: string | undefined;
  #sequence = 0;

  constructor({ type, cbor }: UniformResource, maxFragmentLength: number) {
    this.#type = type;
    this.#length = cbor.length;
    this.#checksum = crc32(cbor);
    this.#fragments = cut(cbor, maxFragmentLength);
    this.#chooseFragments = createFragmentChooser(this.#fragments.length);
    this.#single = this.#fragments.length === 1 ? `ur:${type}/${encodeBytewords(cbor)}` : undefined;
  }

  /** The number of plain parts; the parts after them are mixtures. */
  get fragmentCount(): number {
    return this.#fragments.length;
  }

  nextPart(): string {
    if (this.#single) return this.#single;
    const sequence = this.#sequence + 1;
    this.#sequence = sequence;
    const count = this.#fragments.length;
    const data = new Uint8Array(this.#fragments[0]!.length);
    for (const place of this.#chooseFragments({ sequence, checksum: this.#checksum }))
      mix(data, this.#fragments[place]!);
    const part = encode([sequence, count, this.#length, this.#checksum, data]);
    return `ur:${this.#type}/${sequence}-${count}/${encodeBytewords(part)}`;
  }
}

export function mix(into: Uint8Array, other: Uint8Array): void {
  for (let place = 0; place < into.length; place += 1) into[place]! ^= other[place]!;
}

/** Splits the bytes into pieces of equal length; the last one is padded with zeros. */
function cut(bytes: Uint8Array, maxLength: number): Uint8Array[] {
  const mostPieces = Math.max(1, Math.floor(bytes.length / MIN_FRAGMENT_LENGTH));
  const count = Math.min(mostPieces, Math.max(1, Math.ceil(bytes.length / maxLength)));
  const length = Math.ceil(bytes.length / count);
  return Array.from({ length: count }, (_, place) => {
    const piece = new Uint8Array(length);
    piece.set(bytes.subarray(place * length, (place + 1) * length));
    return piece;
  });
}
