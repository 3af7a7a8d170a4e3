import type { Hex } from '@nembra/primitives';
import {
  decodeAbiParameters,
  decodeFunctionData,
  encodeAbiParameters,
  encodeFunctionData,
  encodePacked,
  hashStruct,
  parseAbi,
  parseAbiParameters,
  size,
  slice,
} from 'viem';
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
  return encodePacked(['address', 'uint256', 'bytes'], [target, value, callData]);
}

export function encodeBatchExecution(executions: Execution[]): Hex {
  return encodeAbiParameters(EXECUTIONS, [executions]);
}

/** The call data for the delegation manager. Each list of executions uses the delegations at the same index. */
export function encodeRedeemDelegations(permissionContexts: Delegation[][], executions: Execution[][]): Hex {
  const contexts = permissionContexts.map((delegations) =>
    encodeAbiParameters(DELEGATIONS, [delegations.map(toDelegationStruct)]),
  );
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

/** The calls that a redemption makes for each account. Throws if the data is not a plain redemption. */
export function decodeRedeemDelegations(data: Hex): { delegator: Hex; executions: Execution[] }[] {
  const { args } = decodeFunctionData({ abi: DELEGATION_MANAGER_ABI, data });
  const [contexts, modes, callDatas] = args;
  return contexts.flatMap((context, index) => {
    const [delegations] = decodeAbiParameters(DELEGATIONS, context);
    // The last delegation of a chain comes from the account itself.
    const delegator = delegations.at(-1)?.delegator;
    const callData = callDatas[index];
    if (!delegator || !callData) return [];
    const executions = modes[index] === SINGLE_MODE ? [decodeSingleExecution(callData)] : decodeBatch(callData);
    return [{ delegator, executions }];
  });
}

const decodeBatch = (callData: Hex): Execution[] => [...decodeAbiParameters(EXECUTIONS, callData)[0]];

const decodeSingleExecution = (callData: Hex): Execution => ({
  target: slice(callData, 0, 20),
  value: BigInt(slice(callData, 20, 52)),
  callData: size(callData) > 52 ? slice(callData, 52) : '0x',
});

/** The hash that identifies a delegation in the manager. */
export function getDelegationHash(delegation: UnsignedDelegation): Hex {
  const { Caveat, Delegation } = SIGNABLE_DELEGATION_TYPED_DATA;
  return hashStruct({
    types: { Caveat, Delegation },
    primaryType: 'Delegation',
    data: toDelegationStruct(delegation),
  });
}
