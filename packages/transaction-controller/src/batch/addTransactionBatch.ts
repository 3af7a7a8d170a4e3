import { errorCodes, type Hex, type JsonRpcError, rpcErrors } from '@nembra/primitives';
import { doesAccountSupportEIP7702 } from '../eip7702/delegation';
import { createBatchId } from '../utils/createId';
import { getBatchSizeLimit } from '../utils/flags';
import { getOwnAddresses } from '../utils/getOwnAddresses';
import { projectLogger } from '../utils/log';
import { addTransactionBatchWith7702, ERROR_MESSAGE_CHAIN_UNSUPPORTED } from './atomicBatch';
import { readBatchRequest } from './readBatchRequest';
import { addTransactionBatchWithHook } from './sequentialBatch';
import type { BatchContext } from './types';

/** Runs calls together: as one transaction where the account and the chain allow it, else as several. */
export async function addTransactionBatch(given: BatchContext): Promise<{ batchId: Hex }> {
  const { claimBatchId, messenger } = given;
  const sizeLimit = getBatchSizeLimit({ messenger });
  const request = readBatchRequest({ internalAccounts: getOwnAddresses(messenger), request: given.request, sizeLimit });
  const context = { ...given, request };
  const { batchId = createBatchId(), disable7702, disableHook, disableSequential, from } = request;
  // Screens, security checks and status requests find a batch by its id.
  if (!claimBatchId(batchId)) throw rpcErrors.invalidParams('Another batch has this id');
  projectLogger('Adding', request);

  const canBeAtomic = !disable7702 && doesAccountSupportEIP7702(messenger, from);
  const mustBeAtomic = disableHook && disableSequential;
  if (mustBeAtomic && !disable7702 && !canBeAtomic) {
    throw rpcErrors.internal('Account does not support EIP-7702');
  }
  if (canBeAtomic) {
    try {
      return await addTransactionBatchWith7702(batchId, context);
    } catch (error) {
      if (mustBeAtomic || !isChainUnsupported(error)) throw error;
    }
  }
  return addTransactionBatchWithHook(batchId, context);
}

function isChainUnsupported(error: unknown): boolean {
  const { code, message } = error as Partial<JsonRpcError>;
  return code === errorCodes.rpc.internal && message === ERROR_MESSAGE_CHAIN_UNSUPPORTED;
}
