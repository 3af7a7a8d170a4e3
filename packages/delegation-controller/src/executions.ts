/*
 * Encodes calls and signed delegations for the delegation manager, and computes a delegation's
 * hash. The two execution encoders serve both the caveat terms and the redemption, so an
 * exact-execution limit and the call it allows share one byte format. Delegations pass through
 * `toDelegationStruct` before they are encoded or hashed.
 */
import type { Hex } from '@nembra/primitives';
import { encodeAbiParameters, encodeFunctionData, encodePacked, hashStruct, parseAbi, parseAbiParameters } from 'viem';
import { SIGNABLE_DELEGATION_TYPED_DATA, toDelegationStruct } from './typedData';
import type { Delegation, UnsignedDelegation } from './types';

export type Execution = { target: Hex; value: bigint; callData: Hex };

export const DELEGATION_MANAGER_ABI = parseAbi([
  'function redeemDelegations(bytes[] permissionContexts, bytes32[] modes, bytes[] executionCallDatas)',
  'event RedeemedDelegation(address indexed delegator, address indexed redeemer, bytes32 indexed delegationHash)',
]);

const DELEGATIONS = parseAbiParameters([
  'Delegation[]',
  'struct Delegation { address delegate; address delegator; bytes32 authority; Caveat[] caveats; uint256 salt; bytes signature; }',
  'struct Caveat { address enforcer; bytes terms; bytes args; }',
]);
const EXECUTIONS = parseAbiParameters('(address target, uint256 value, bytes callData)[]');

// The modes of ERC-7579: a single call, or a batch that is reverted as a whole.
const SINGLE_MODE: Hex = `0x${'00'.repeat(32)}`;
const BATCH_MODE: Hex = `0x01${'00'.repeat(31)}`;

export function encodeSingleExecution({ target, value, callData }: Execution): Hex {
  // 20 bytes of target and 32 of value, then the call data up to the end, without a length.
  return encodePacked(['address', 'uint256', 'bytes'], [target, value, callData]);
}

export function encodeBatchExecution(executions: Execution[]): Hex {
  // A list needs the padded ABI form, as its offsets and lengths tell where each call data ends.
  return encodeAbiParameters(EXECUTIONS, [executions]);
}

/** The call data for the delegation manager. Each list of executions uses the delegations at the same index. */
export function encodeRedeemDelegations(permissionContexts: Delegation[][], executions: Execution[][]): Hex {
  const contexts = permissionContexts.map((delegations) =>
    encodeAbiParameters(DELEGATIONS, [delegations.map(toDelegationStruct)]),
  );
  // Must use the same test as the call data below, since the mode tells the manager how to read
  // it. An empty list counts as a batch.
  const modes = executions.map(({ length }) => (length === 1 ? SINGLE_MODE : BATCH_MODE));
  const callDatas = executions.map((list) =>
    list.length === 1 ? encodeSingleExecution(list[0]!) : encodeBatchExecution(list),
  );
  return encodeFunctionData({
    abi: DELEGATION_MANAGER_ABI,
    functionName: 'redeemDelegations',
    args: [contexts, modes, callDatas],
  });
}

/** The hash that identifies a delegation in the manager. */
export function getDelegationHash(delegation: UnsignedDelegation): Hex {
  const { Caveat, Delegation } = SIGNABLE_DELEGATION_TYPED_DATA;
  // Only fields named in the types are hashed, so the caveats' `args` and a `signature` don't
  // change the result. The signing domain is not included either.
  return hashStruct({
    types: { Caveat, Delegation },
    primaryType: 'Delegation',
    data: toDelegationStruct(delegation),
  });
}
