/** These addresses have no known keys, so tokens sent to them are lost. */
export const BURN_ADDRESSES: readonly string[] = [
  '0x0000000000000000000000000000000000000000',
  '0x000000000000000000000000000000000000dEaD',
];

export const LOWER_CASED_BURN_ADDRESSES: readonly string[] = BURN_ADDRESSES.map((address) => address.toLowerCase());
