import type { Hex } from '@nembra/primitives';

const CODE_LENGTH = '33';

/**
 * Builds an `eth_call` in which no contract can change state. Nodes offer no static call, so this is creation code
 * that makes one and returns its result, or nothing when it failed. The node treats the result as a contract's code,
 * which is limited to 24,576 bytes.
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
