/** "0x" followed by hexadecimal digits. */
export type Hex = `0x${string}`;

export function isHex(value: unknown): value is Hex {
  return typeof value === 'string' && /^0x[0-9a-fA-F]+$/.test(value);
}

/** Converts an integer (a number, a bigint or a decimal string) to hex: 59144 is "0xe708". */
export function toHex(value: number | bigint | string): Hex {
  return `0x${BigInt(value).toString(16)}`;
}

/** Compares addresses, hashes and chain ids without regard to the case of their digits. */
export function isSameHex(left: string | undefined, right: string | undefined): boolean {
  return left !== undefined && left.toLowerCase() === right?.toLowerCase();
}
