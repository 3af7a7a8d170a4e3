import type { Hex } from '@nembra/primitives';
import { QXM_ORIGIN } from '~/constants/origins';
import { useSignatureRequest } from './useSignatureRequest';
import { useTransactionBatchesMetadata, useTransactionMetadataRequest } from './useTransactionMetadataRequest';

export type ConfirmationRequest = {
  id?: string;
  chainId?: Hex;
  networkClientId?: string;
  from?: string;
  origin?: string;
};

/** The common fields of a transaction, a batch and a signature request: requester, account and network. */
export function useConfirmationRequest(): ConfirmationRequest {
  const transaction = useTransactionMetadataRequest();
  const batch = useTransactionBatchesMetadata();
  const signature = useSignatureRequest();
  const { id, chainId, networkClientId } = transaction ?? signature ?? batch ?? {};
  return {
    id,
    chainId,
    networkClientId,
    from: transaction?.txParams.from ?? signature?.messageParams.from ?? batch?.from,
    origin: transaction?.origin ?? signature?.messageParams.origin ?? batch?.origin,
  };
}

/** Whether the request comes from one of the wallet's own screens. */
export function useIsInternalConfirmation(): boolean {
  const transaction = useTransactionMetadataRequest();
  const batch = useTransactionBatchesMetadata();
  return transaction?.origin === QXM_ORIGIN || batch?.origin === QXM_ORIGIN;
}
