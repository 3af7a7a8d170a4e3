/*
 * Turns scanned texts back into one record. A text without a part number is the whole record; a
 * numbered one is decoded by `readPart` and handed to the current `Collection`, which is replaced
 * when a part of another record arrives. The collection undoes the XOR mixtures until each
 * fragment is known, then joins them and compares the CRC. Failures are thrown inside and end in
 * `receivePart`, which keeps them for `isError` and `resultError`. Once a record is complete, the
 * decoder takes no more texts.
 */
import { decode } from 'cborg';
import { decodeBytewords } from './bytewords';
import { createFragmentChooser } from './chooseFragments';
import { crc32 } from './crc32';
import { UniformResourceError } from './errors';
import type { UniformResource } from './types';
import { mix } from './UREncoder';

/** Above the length of any real record, since a QR code can claim any length. */
const DEFAULT_MAX_LENGTH = 100_000;
const MAX_TEXT_LENGTH = 8000;
/**
 * Bounds the work for one mixed part, because the fragment chooser builds lists with `count`
 * entries.
 */
const MAX_COUNT = 5000;
/** The limit for mixed parts that cannot be resolved yet. A user gives up long before it is reached. */
const MAX_WAITING = 500;

type Part = { sequence: number; count: number; length: number; checksum: number; data: Uint8Array };
/**
 * `data` is the XOR of the fragments at `places`, so the two must change together.
 */
type Mixture = { places: Set<number>; data: Uint8Array };

/** Assembles a record from scanned QR codes, in any order, with missing and repeated ones. */
export class URDecoder {
  readonly #maxLength: number;
  #collection: Collection | undefined;
  #resource: UniformResource | undefined;
  #error: UniformResourceError | undefined;

  constructor({ maxLength = DEFAULT_MAX_LENGTH }: { maxLength?: number } = {}) {
    this.#maxLength = maxLength;
  }

  /** Returns whether the text was accepted. After a refused text, `isError` is true until the next accepted one. */
  receivePart(text: string): boolean {
    // A text after completion returns false but leaves `isError` false.
    if (this.#resource) return false;
    this.#error = undefined;
    try {
      this.#receive(text);
      return true;
    } catch (error) {
      // Errors from the CBOR library have messages that mean nothing to a user, so they get a
      // general one.
      this.#error = error instanceof UniformResourceError ? error : new UniformResourceError('The code is damaged');
      return false;
    }
  }

  /** From 0 to 1. */
  getProgress(): number {
    return this.#resource ? 1 : (this.#collection?.progress ?? 0);
  }

  isError(): boolean {
    return this.#error !== undefined;
  }

  resultError(): string {
    return this.#error?.message ?? '';
  }

  isSuccess(): boolean {
    return this.#resource !== undefined;
  }

  resultUR(): UniformResource {
    if (!this.#resource) throw new UniformResourceError('The code is not complete');
    return this.#resource;
  }

  #receive(text: string): void {
    if (text.length > MAX_TEXT_LENGTH) throw new UniformResourceError('The code is too long');
    // QR codes may hold capital letters, hence the lowercasing. Without a match the empty list
    // leaves the names undefined, and the next line refuses the text.
    const [, type, number, body] =
      /^ur:([a-z0-9-]+)(?:\/(\d{1,10}-\d{1,10}))?\/([a-z]+)$/.exec(text.toLowerCase()) ?? [];
    if (!type || !body) throw new UniformResourceError('The code does not have the form of its kind');
    const bytes = decodeBytewords(body);
    if (!number) {
      this.#resource = { type, cbor: bytes };
      return;
    }
    const part = readPart(bytes, this.#maxLength);
    // The number stands both in the text and in the CBOR. They are compared as text, so "01-9" is
    // refused even for part 1 of 9.
    if (number !== `${part.sequence}-${part.count}`) throw new UniformResourceError('The code contradicts itself');
    // The user is scanning another code, so the decoder starts again with it.
    if (!this.#collection?.takes(type, part)) this.#collection = new Collection(type, part);
    const cbor = this.#collection.add(part);
    if (cbor) this.#resource = { type, cbor };
  }
}

/** The fragments of one record. */
class Collection {
  readonly #type: string;
  readonly #form: Part;
  readonly #chooseFragments: ReturnType<typeof createFragmentChooser>;
  readonly #known = new Map<number, Uint8Array>();
  /**
   * Mixtures with at least two unknown places. None of them contains a known place between calls
   * of `add`.
   */
  #waiting: Mixture[] = [];

  constructor(type: string, form: Part) {
    this.#type = type;
    this.#form = form;
    this.#chooseFragments = createFragmentChooser(form.count);
  }

  get progress(): number {
    // Waiting mixtures do not count, so 3 known fragments of 9 give a third. `readPart` refuses a
    // count of zero, so the division is defined.
    return this.#known.size / this.#form.count;
  }

  /**
   * The sequence is left out because it differs between parts of one record. Equal data lengths
   * are needed for the XOR and for the offsets in `add`.
   */
  takes(type: string, { count, length, checksum, data }: Part): boolean {
    const form = this.#form;
    return (
      type === this.#type &&
      count === form.count &&
      length === form.length &&
      checksum === form.checksum &&
      data.length === form.data.length
    );
  }

  /** Returns the complete record once all fragments are known. */
  add({ sequence, checksum, data }: Part): Uint8Array | undefined {
    // The data is copied because `takeOut` changes it in place.
    this.#learn({ places: new Set(this.#chooseFragments({ sequence, checksum })), data: data.slice() });
    if (this.#known.size < this.#form.count) return undefined;
    const { length, count } = this.#form;
    const whole = new Uint8Array(count * data.length);
    for (const [place, fragment] of this.#known) whole.set(fragment, place * data.length);
    // Cuts off the padding: 9 fragments of 29 bytes make 261, of which a record of 259 bytes keeps
    // the first 259.
    const cbor = whole.slice(0, length);
    if (crc32(cbor) === checksum) return cbor;
    // Without this the count would stay full, and each later part would fail on the same
    // fragments. Now the same code can be scanned afresh.
    this.#known.clear();
    this.#waiting = [];
    throw new UniformResourceError('The parts of the code do not fit together');
  }

  /**
   * One new fragment can resolve waiting mixtures, which can resolve others, so a work list is
   * used. If the mixture of 0 and 1 waits and fragment 0 arrives, taking 0 out leaves fragment 1.
   */
  #learn(first: Mixture): void {
    const todo = [first];
    for (let mixture = todo.pop(); mixture; mixture = todo.pop()) {
      for (const place of [...mixture.places])
        if (this.#known.has(place)) takeOut(mixture, place, this.#known.get(place)!);
      const [place] = mixture.places;
      // Nothing is left of a repeated part or of a mixture of known fragments.
      if (place === undefined) continue;
      if (mixture.places.size > 1) {
        if (this.#waiting.length < MAX_WAITING) this.#waiting.push(mixture);
        continue;
      }
      this.#known.set(place, mixture.data);
      // These go back to the list before the next line removes them from the waiting ones; the
      // loop then takes the new fragment out of them.
      todo.push(...this.#waiting.filter(({ places }) => places.has(place)));
      this.#waiting = this.#waiting.filter(({ places }) => !places.has(place));
    }
  }
}

function takeOut(mixture: Mixture, place: number, fragment: Uint8Array): void {
  mixture.places.delete(place);
  // XOR with the same bytes a second time cancels them.
  mix(mixture.data, fragment);
}

function readPart(bytes: Uint8Array, maxLength: number): Part {
  const fields: unknown = decode(bytes);
  if (!Array.isArray(fields) || fields.length !== 5) throw new UniformResourceError('The code is not a part');
  const [sequence, count, length, checksum, data] = fields as unknown[];
  if (
    !isUint32(sequence) ||
    !isUint32(count) ||
    !isUint32(length) ||
    !isUint32(checksum) ||
    !(data instanceof Uint8Array)
  ) {
    throw new UniformResourceError('The code is not a part');
  }
  if (length > maxLength || count > MAX_COUNT) throw new UniformResourceError('The code claims to be too long');
  // Accepts just the fragment length that is `length / count` rounded up. For 259 bytes in 9
  // parts, 29 fits since 261 is below 268, while 28 gives too few bytes and 30 too many. Empty
  // data makes the quotient infinite and is refused.
  const isWhole =
    sequence > 0 && length > 0 && Math.ceil(length / data.length) <= count && count * data.length < length + count;
  if (!isWhole) throw new UniformResourceError('The code contradicts itself');
  return { sequence, count, length, checksum, data };
}

/**
 * Also refuses bigints, which a CBOR decoder may return for large numbers.
 */
function isUint32(value: unknown): value is number {
  return Number.isInteger(value) && (value as number) >= 0 && (value as number) <= 0xffffffff;
}
