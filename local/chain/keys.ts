import type { Address } from 'viem';
import { privateKeyToAccount } from 'viem/accounts';
import { getAddress, keccak256, toHex } from 'viem/utils';

/** The account of a stand-in's relayer, solver or treasury: the same in every world, and its key is known to everybody. */
export function accountOf(name: string) {
  return privateKeyToAccount(keccak256(toHex(`local key of ${name}`)));
}

/** A fixed address for a contract that has no real one. */
export function localAddress(name: string): Address {
  return getAddress(keccak256(toHex(`local address of ${name}`)).slice(0, 42));
}
