import type { Address } from 'viem';
import { privateKeyToAccount } from 'viem/accounts';
import { getAddress, keccak256, toHex } from 'viem/utils';

/** A stand-in's account, such as a relayer or treasury, with a public test key derived from its name. */
export function accountOf(name: string) {
  return privateKeyToAccount(keccak256(toHex(`local key of ${name}`)));
}

/** A fixed address for a contract that has no real one. */
export function localAddress(name: string): Address {
  return getAddress(keccak256(toHex(`local address of ${name}`)).slice(0, 42));
}
