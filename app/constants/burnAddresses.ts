/** Nobody has the keys of these: what is sent there is gone. */
export const BURN_ADDRESSES: readonly string[] = [
  '0x0000000000000000000000000000000000000000',
  '0x000000000000000000000000000000000000dEaD',
];

export const LOWER_CASED_BURN_ADDRESSES: readonly string[] = BURN_ADDRESSES.map((address) => address.toLowerCase());
