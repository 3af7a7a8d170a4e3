import { toUint32Bytes } from './crc32';
import { Xoshiro256 } from './Xoshiro256';

export type PartNumber = { sequence: number; count: number; checksum: number };

type Sampler = (random: Xoshiro256) => number;

/**
 * Returns the fragments that are mixed into a part: first each fragment alone, then sets that depend only on the
 * part's number, so that later parts make up for missed ones.
 */
export function createFragmentChooser(count: number): (part: Omit<PartNumber, 'count'>) => number[] {
  let sampleDegree: Sampler | undefined;
  return ({ sequence, checksum }) => {
    if (sequence <= count) return [sequence - 1];
    sampleDegree ??= createSampler(Array.from({ length: count }, (_, place) => 1 / (place + 1)));
    const random = new Xoshiro256(Uint8Array.of(...toUint32Bytes(sequence), ...toUint32Bytes(checksum)));
    const degree = sampleDegree(random) + 1;
    const left = Array.from({ length: count }, (_, place) => place);
    return Array.from({ length: degree }, () => left.splice(random.nextBelow(left.length), 1)[0]!);
  };
}

/** Vose's alias method. Both devices must process the entries in the same order. */
function createSampler(weights: number[]): Sampler {
  const total = weights.reduce((sum, weight) => sum + weight, 0);
  const scaled = weights.map((weight) => (weight * weights.length) / total);
  const chances = weights.map(() => 1);
  const aliases = weights.map(() => 0);
  const small: number[] = [];
  const large: number[] = [];
  for (let place = scaled.length - 1; place >= 0; place -= 1) (scaled[place]! < 1 ? small : large).push(place);
  while (small.length > 0 && large.length > 0) {
    const [less, more] = [small.pop()!, large.pop()!];
    chances[less] = scaled[less]!;
    aliases[less] = more;
    scaled[more]! += scaled[less]! - 1;
    (scaled[more]! < 1 ? small : large).push(more);
  }
  return (random) => {
    const [first, second] = [random.nextFraction(), random.nextFraction()];
    const place = Math.floor(weights.length * first);
    return second < chances[place]! ? place : aliases[place]!;
  };
}
