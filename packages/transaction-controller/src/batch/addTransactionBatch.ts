import { errorCodes, type Hex, type JsonRpcError, rpcErrors } from '@nembra/primitives';
import { doesAccountSupportEIP7702 } from '../eip7702/delegation';
import { getBatchSizeLimit } from '../utils/flags';
import { projectLogger } from '../utils/log';
import { addTransactionBatchWith7702, ERROR_MESSAGE_CHAIN_UNSUPPORTED } from './atomicBatch';
import { addTransactionBatchWithHook } from './sequentialBatch';
import type { BatchContext } from './types';
import { validateBatchRequest } from './validateBatchRequest';

/** Runs calls together: as one transaction where the account and the chain can, else as several. */
export async function addTransactionBatch(context: BatchContext): Promise<{ batchId: Hex }> {
  const { getInternalAccounts, messenger, request } = context;
  const { disable7702, disableHook, disableSequential, from, isInternal } = request;
  const sizeLimit = getBatchSizeLimit({ messenger });
  validateBatchRequest({ internalAccounts: getInternalAccounts(), isInternal, request, sizeLimit });
  projectLogger('Adding', request);

  const canBeAtomic = !disable7702 && doesAccountSupportEIP7702(messenger, from);
  const mustBeAtomic = disableHook && disableSequential;
  if (mustBeAtomic && !disable7702 && !canBeAtomic) {
    throw rpcErrors.internal('Account does not support EIP-7702');
  }
  if (canBeAtomic) {
    try {
      return await addTransactionBatchWith7702(context);
    } catch (error) {
      if (mustBeAtomic || !isChainUnsupported(error)) throw error;
    }
  }
  return addTransactionBatchWithHook(context);
}

function isChainUnsupported(error: unknown): boolean {
  const { code, message } = error as Partial<JsonRpcError>;
  return code === errorCodes.rpc.internal && message === ERROR_MESSAGE_CHAIN_UNSUPPORTED;
}
