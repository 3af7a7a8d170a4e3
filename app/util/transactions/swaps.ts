import { isSameAddress } from '@nembra/primitives';
import { TransactionType } from '@nembra/transaction-controller';
import { getSwapsContractAddress, isValidSwapsContractAddress } from '~/constants/swaps';
import { APPROVE_FUNCTION_SIGNATURE, decodeApproveData, TRANSFER_FUNCTION_SIGNATURE } from './tokenCalls';

/** Whether a call is one of the wallet's own swaps or the approval for one. Checks both the type and the contract. */
export function getIsSwapApproveOrSwapTransaction(
  data: string | undefined,
  to: string | undefined,
  chainId: string,
  type: string | undefined,
): boolean {
  if (!data || !to || data.startsWith(TRANSFER_FUNCTION_SIGNATURE)) return false;
  if (type === TransactionType.swap) return isValidSwapsContractAddress(chainId, to);
  if (type !== TransactionType.swapApproval || !data.startsWith(APPROVE_FUNCTION_SIGNATURE)) return false;
  return isSameAddress(decodeApproveData(data).spenderAddress, getSwapsContractAddress(chainId) ?? '');
}
