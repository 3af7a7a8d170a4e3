import type { Hex } from '@nembra/primitives';

const CODE_LENGTH = '33';

/**
 * A call in which no contract can change anything. A plain `eth_call` allows that until its end, and nodes have no
 * static one: so this is creation code that makes the call and gives the answer, or nothing when it failed. A node
 * takes that answer for a contract's code, of which it allows 24,576 bytes.
 */
export function toStaticCall({ to, data }: { to: Hex; data: Hex }): { data: Hex } {
  const code = [
    `60${CODE_LENGTH}3803`, // size = codesize() - CODE_LENGTH
    `8060${CODE_LENGTH}600039`, // codecopy(0, CODE_LENGTH, size)
    `6000600082600073${to.slice(2)}5afa`, // success = staticcall(gas(), to, 0, size, 0, 0)
    '3d02', // length = returndatasize() * success
    '80600060003e', // returndatacopy(0, 0, length)
    '6000f3', // return(0, length)
  ];
  return { data: `0x${code.join('')}${data.slice(2)}` };
}
