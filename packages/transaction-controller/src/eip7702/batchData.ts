import type { Hex } from '@nembra/primitives';
import {
  encodeAbiParameters,
  encodeFunctionData,
  parseAbi,
  parseAbiParameters,
  toFunctionSelector,
  zeroAddress,
} from 'viem';
import type { NestedTransaction } from '../types';
import { readByteList, readNumberAt } from '../utils/abiData';
import { projectLogger } from '../utils/log';

/** The batch executor of ERC-7821, which an upgraded account runs as its own code. */
export const ERC_7821_ABI = parseAbi(['function execute(bytes32 mode, bytes executionData) payable']);

const CALLS = parseAbiParameters('(address to, uint256 value, bytes data)[]');

// The first two bytes of an ERC-7579 execution mode.
const CALL_TYPE_BATCH = '01';
const EXEC_TYPE_DEFAULT = '00';
const EXEC_TYPE_TRY = '01';

/** The functions by which an upgraded account runs calls that it sends to itself. */
const RUNNING_CALLS = [
  ...ERC_7821_ABI,
  ...parseAbi([
    'function redeemDelegations(bytes[] permissionContexts, bytes32[] modes, bytes[] executionCallDatas)',
    'function execute((address target, uint256 value, bytes callData) execution) payable',
    // Used by account contracts of other wallets.
    'function execute(address target, uint256 value, bytes data)',
    'function executeBatch((address target, uint256 value, bytes data)[] calls)',
  ]),
] as const;
const RUNNING_SELECTORS = RUNNING_CALLS.map((call) => toFunctionSelector(call));
const REDEEM_SELECTOR = toFunctionSelector(RUNNING_CALLS[1]);

/** Whether an upgraded account that calls itself with the data would run the calls in them. */
export function isBatchData(data: string | undefined): boolean {
  return RUNNING_SELECTORS.some((selector) => data?.toLowerCase().startsWith(selector));
}

/**
 * Whether the delegation manager would run calls of the sending account itself, which it does for a redemption
 * without a delegation. Unreadable data count as such.
 */
export function isRedeemedWithoutDelegation(data: string | undefined): boolean {
  if (!data?.toLowerCase().startsWith(REDEEM_SELECTOR)) return false;
  const contexts = readByteList(data.slice(REDEEM_SELECTOR.length), 0);
  const countDelegations = (context: string) => readNumberAt(context, readNumberAt(context, 0));
  return !contexts?.every((context) => countDelegations(context.slice(2)) > 0);
}

export type BatchUpdate = { transactionIndex: number; transactionData: Hex };

/** Builds the account's call to itself that runs all calls. Unless `atomic` is false, one failing call reverts all. */
export function generateEIP7702BatchTransaction(
  to: Hex,
  transactions: NestedTransaction[],
  { atomic = true }: { atomic?: boolean } = {},
): { data: Hex; to: Hex } {
  const calls = transactions.map(({ to: target, value, data }) => ({
    to: target ?? zeroAddress,
    value: BigInt(value ?? '0x0'),
    data: data ?? '0x',
  }));
  const mode = `0x${CALL_TYPE_BATCH}${atomic ? EXEC_TYPE_DEFAULT : EXEC_TYPE_TRY}`.padEnd(66, '0') as Hex;
  const data = encodeFunctionData({ abi: ERC_7821_ABI, args: [mode, encodeAbiParameters(CALLS, [calls])] });
  projectLogger('Transaction data', data);
  return { data, to };
}

/** Replaces the data of single calls and builds the call data of the whole batch again. */
export function updateEIP7702BatchData({
  from,
  transactions,
  updates,
}: {
  from: Hex;
  transactions: NestedTransaction[];
  updates: BatchUpdate[];
}): { nestedTransactions: NestedTransaction[]; transactionData: Hex } {
  const dataByIndex = new Map<number, Hex>();
  for (const { transactionIndex, transactionData } of updates) {
    if (dataByIndex.has(transactionIndex)) {
      throw new Error(`Duplicate nested transaction index - ${transactionIndex}`);
    }
    if (!transactions[transactionIndex]) {
      throw new Error(`Nested transaction not found with index - ${transactionIndex}`);
    }
    dataByIndex.set(transactionIndex, transactionData);
  }
  const nestedTransactions = transactions.map((transaction, index) => {
    const data = dataByIndex.get(index);
    return data === undefined ? transaction : { ...transaction, data };
  });
  const { data: transactionData } = generateEIP7702BatchTransaction(from, nestedTransactions);
  return { nestedTransactions, transactionData };
}
