/*
 * Writes and reads the terms of caveats as hex strings. The create functions turn each number into
 * a fixed-width integer and join the pieces in the contract's order; the decode functions cut them
 * apart again through `splitTerms`, which rejects any other length. The token variants put an
 * address in front of the native ones and leave the rest to them. Order and widths must therefore
 * change in both directions together.
 */
import { type Hex, toChecksumAddress } from '@nembra/primitives';
import { encodePacked } from 'viem';

// The formats that the enforcer contracts read: big-endian integers without padding.

const WORD = 32;
/**
 * Lengths are in bytes; each byte is two hex digits in the string.
 */
const ADDRESS = 20;

/**
 * 5 becomes `0x`, 63 zeros and a 5. `BigInt` throws for a fraction, so none is rounded unnoticed.
 */
const word = (value: bigint | number): Hex => encodePacked(['uint256'], [BigInt(value)]);
/**
 * Drops the `0x` of each part and puts a single one in front. No parts at all give `0x`.
 */
const join = (...parts: Hex[]): Hex => `0x${parts.map((part) => part.slice(2)).join('')}`;
const lower = (address: Hex) => address.toLowerCase() as Hex;

/** Splits terms into pieces of the given lengths, which must add up to the whole length. */
export function splitTerms(terms: Hex, lengths: number[]): Hex[] {
  const expected = lengths.reduce((sum, length) => sum + length, 0);
  // The 2 is for the `0x`. Splitting `0xaabbcc` by [1, 2] expects 3 bytes, so 8 characters, and
  // gives `0xaa` and `0xbbcc`.
  if (terms.length !== 2 + expected * 2) throw new Error(`Invalid terms: expected ${expected} bytes`);
  // Counts characters, not bytes, and moves on with each piece, so the lengths have to be mapped
  // in order.
  let start = 2;
  return lengths.map((length) => {
    const piece: Hex = `0x${terms.slice(start, start + length * 2)}`;
    start += length * 2;
    return piece;
  });
}

/** Converts a time or duration. A value too large for an exact number counts as unlimited anyway. */
const toNumber = (piece: Hex | undefined) => Number(BigInt(piece ?? '0x0'));

export function createLimitedCallsTerms({ limit }: { limit: number }): Hex {
  return word(limit);
}

/** In seconds; 0 means no limit. */
export function createTimestampTerms({ afterThreshold, beforeThreshold }: TimestampTerms): Hex {
  // Two halves of 16 bytes share one 32-byte word, unlike the other numbers here, which take a
  // word each.
  return encodePacked(['uint128', 'uint128'], [BigInt(afterThreshold), BigInt(beforeThreshold)]);
}
type TimestampTerms = { afterThreshold: number; beforeThreshold: number };

export function decodeTimestampTerms(terms: Hex): TimestampTerms {
  const [after, before] = splitTerms(terms, [WORD / 2, WORD / 2]);
  return { afterThreshold: toNumber(after), beforeThreshold: toNumber(before) };
}

/**
 * A duration may be given as a bigint, but decoding returns it as a number.
 */
type NativePeriodTerms = { periodAmount: bigint; periodDuration: number | bigint; startDate: number };
type PeriodTerms = NativePeriodTerms & { tokenAddress: Hex };

export function createNativeTokenPeriodTransferTerms({
  periodAmount,
  periodDuration,
  startDate,
}: NativePeriodTerms): Hex {
  return join(word(periodAmount), word(periodDuration), word(startDate));
}

export function createERC20TokenPeriodTransferTerms({ tokenAddress, ...period }: PeriodTerms): Hex {
  // 20 bytes of address and three words: 116 bytes in all.
  return join(lower(tokenAddress), createNativeTokenPeriodTransferTerms(period));
}

export function decodeNativeTokenPeriodTransferTerms(terms: Hex) {
  // `splitTerms` returns one piece per length, so the fallbacks in these decoders only satisfy the
  // type checker.
  const [amount, duration, start] = splitTerms(terms, [WORD, WORD, WORD]);
  return { periodAmount: BigInt(amount ?? 0), periodDuration: toNumber(duration), startDate: toNumber(start) };
}

export function decodeERC20TokenPeriodTransferTerms(terms: Hex) {
  // The address keeps the letter case it has in the terms; `readAddresses`, in contrast, returns
  // checksummed ones.
  const [tokenAddress = '0x', rest = '0x'] = splitTerms(terms, [ADDRESS, 3 * WORD]);
  return { tokenAddress, ...decodeNativeTokenPeriodTransferTerms(rest) };
}

type NativeStreamingTerms = { initialAmount: bigint; maxAmount: bigint; amountPerSecond: bigint; startTime: number };
type StreamingTerms = NativeStreamingTerms & { tokenAddress: Hex };

export function createNativeTokenStreamingTerms(stream: NativeStreamingTerms): Hex {
  const { initialAmount, maxAmount, amountPerSecond, startTime } = stream;
  return join(word(initialAmount), word(maxAmount), word(amountPerSecond), word(startTime));
}

export function createERC20StreamingTerms({ tokenAddress, ...stream }: StreamingTerms): Hex {
  return join(lower(tokenAddress), createNativeTokenStreamingTerms(stream));
}

export function decodeNativeTokenStreamingTerms(terms: Hex): NativeStreamingTerms {
  const [initial, max, perSecond, start] = splitTerms(terms, [WORD, WORD, WORD, WORD]);
  return {
    initialAmount: BigInt(initial ?? 0),
    maxAmount: BigInt(max ?? 0),
    amountPerSecond: BigInt(perSecond ?? 0),
    startTime: toNumber(start),
  };
}

export function decodeERC20StreamingTerms(terms: Hex): StreamingTerms {
  // The remaining four words are 128 bytes, which the native decoder checks and splits further.
  const [tokenAddress = '0x', rest = '0x'] = splitTerms(terms, [ADDRESS, 4 * WORD]);
  return { tokenAddress, ...decodeNativeTokenStreamingTerms(rest) };
}

export const createValueLteTerms = ({ maxValue }: { maxValue: bigint }): Hex => word(maxValue);

/**
 * The call data is the whole of the terms, with no length or index.
 */
export const createExactCalldataTerms = ({ calldata }: { calldata: Hex }): Hex => calldata;

export function createAllowedCalldataTerms({ startIndex, value }: { startIndex: number; value: Hex }): Hex {
  // The value has no length of its own: start index 4 with `0xabcd` gives 32 + 2 = 34 bytes.
  return join(word(startIndex), value);
}

export function decodeAllowedCalldataTerms(terms: Hex): { startIndex: number; value: Hex } {
  // Terms shorter than a word are counted as one word, so that `splitTerms` throws for them
  // instead of getting a negative length. With 34 bytes, 2 are left for the value.
  const length = Math.max(WORD, (terms.length - 2) / 2);
  const [start, value = '0x'] = splitTerms(terms, [WORD, length - WORD]);
  return { startIndex: toNumber(start), value };
}

export const createAllowedTargetsTerms = ({ targets }: { targets: Hex[] }): Hex => join(...targets.map(lower));
export const decodeAllowedTargetsTerms = (terms: Hex): { targets: Hex[] } => ({ targets: readAddresses(terms) });

export const createRedeemerTerms = ({ redeemers }: { redeemers: Hex[] }): Hex => join(...redeemers.map(lower));
export const decodeRedeemerTerms = (terms: Hex): { redeemers: Hex[] } => ({ redeemers: readAddresses(terms) });

function readAddresses(terms: Hex): Hex[] {
  // Rounds up so that a remainder is rejected: 30 bytes count as 2 addresses, and `splitTerms`
  // then expects 40 and throws. Rounding down would ignore the last 10 bytes.
  const count = Math.ceil((terms.length - 2) / 2 / ADDRESS);
  if (count === 0) throw new Error('Invalid terms: expected at least one address');
  return splitTerms(terms, Array(count).fill(ADDRESS)).map((address) => toChecksumAddress(address) as Hex);
}

/** The kinds of approval, in the order of their bits, lowest first. */
const REVOCATION_FLAGS = [
  'erc20Approve',
  'erc721Approve',
  'erc721SetApprovalForAll',
  'permit2Approve',
  'permit2Lockdown',
  'permit2InvalidateNonces',
] as const;
export type ApprovalRevocations = Record<(typeof REVOCATION_FLAGS)[number], boolean>;

export function decodeApprovalRevocationTerms(terms: Hex): ApprovalRevocations {
  // Exactly one byte. `0x05` has bits 0 and 2 set, which makes `erc20Approve` and
  // `erc721SetApprovalForAll` true and the rest false.
  const bits = toNumber(splitTerms(terms, [1])[0]);
  // Six names allow values up to 63. A higher bit, as in `0x40`, throws rather than hiding an
  // approval kind that has no name here.
  if (bits >= 2 ** REVOCATION_FLAGS.length) throw new Error('Invalid terms: unknown kind of approval');
  const flags = REVOCATION_FLAGS.map((name, index) => [name, Boolean(bits & (2 ** index))]);
  return Object.fromEntries(flags) as ApprovalRevocations;
}
