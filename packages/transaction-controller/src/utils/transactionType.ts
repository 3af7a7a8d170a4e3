/*
 * Sorts a transaction into a type by the cheapest evidence first: a missing recipient, then
 * missing data, then a decoded token method. Only when these settle nothing does it ask a node for
 * the recipient's code. A failure of that request is logged and gives `contractInteraction`, so
 * the caller still gets a type.
 */
import { DELEGATION_PREFIX } from '../eip7702/constants';
import { type TransactionMeta, type TransactionParams, TransactionType } from '../types';
import { readApproval } from './approvalCalls';
import { projectLogger } from './log';
import { getCode, type NetworkRequest } from './network';
import { parseStandardTokenTransactionData } from './tokenData';

const TYPE_BY_METHOD: Record<string, TransactionType> = {
  approve: TransactionType.tokenMethodApprove,
  increaseAllowance: TransactionType.tokenMethodIncreaseAllowance,
  safeBatchTransferFrom: TransactionType.tokenMethodSafeTransferFrom,
  safeTransferFrom: TransactionType.tokenMethodSafeTransferFrom,
  setApprovalForAll: TransactionType.tokenMethodSetApprovalForAll,
  transfer: TransactionType.tokenMethodTransfer,
  transferFrom: TransactionType.tokenMethodTransferFrom,
};

/**
 * Determines a transaction's type from its parameters, and from the code at its recipient when the data are not
 * enough.
 */
export async function determineTransactionType(
  { to, data, value }: TransactionParams,
  network: NetworkRequest,
): Promise<TransactionType> {
  if (!to) return TransactionType.deployContract;
  if (!data || data === '0x') return TransactionType.simpleSend;
  const approval = readApproval({ to, data });
  // An approval that is not alone does not lend its name to the whole call; the token decoder is
  // asked instead.
  const method = approval?.isAlone ? approval.approveMethod : parseStandardTokenTransactionData(data)?.name;
  // A token call that also sends coins does more than its method name says.
  if (method && !BigInt(value ?? '0x0')) return TYPE_BY_METHOD[method] ?? TransactionType.contractInteraction;
  // Unknown methods end up here, and so does an `approve` with a value of 0x1.
  try {
    const code = await getCode({ ...network, address: to });
    // An account upgraded under EIP-7702 does have code, but only a pointer to a delegate, so it
    // still counts as an account.
    const isAccount = code === '0x' || code.toLowerCase().startsWith(DELEGATION_PREFIX);
    return isAccount ? TransactionType.simpleSend : TransactionType.contractInteraction;
  } catch (error) {
    projectLogger('Failed to read the code of the recipient', error);
    return TransactionType.contractInteraction;
  }
}

export function hasTransactionType(
  transaction: Pick<TransactionMeta, 'type'> | undefined,
  types: readonly TransactionType[],
): boolean {
  return transaction?.type !== undefined && types.includes(transaction.type);
}
