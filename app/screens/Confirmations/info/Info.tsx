/*
 * Chooses the component that shows the pending request. Signatures are tested first, then batches,
 * then single transactions, and the first match wins.
 */
import { ApprovalType } from '@nembra/primitives';
import { useConfirmationContext } from '../ConfirmationContext';
import { useSignatureRequest } from '../request/useSignatureRequest';
import { useTransactionBatchesMetadata, useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';
import { PersonalSign } from '../signatures/PersonalSign';
import { TypedSignV1 } from '../signatures/TypedSignV1';
import { TypedSignV3V4 } from '../typedData/TypedSignV3V4';
import { TransactionBatchInfo } from './TransactionBatchInfo';
import { CallInfo } from './TransactionInfo';

/** The view of the request. A transaction type without its own view is shown as a contract call. */
export function Info() {
  const signature = useSignatureRequest();
  const batch = useTransactionBatchesMetadata();
  const { view } = useConfirmationContext();
  const transaction = useTransactionMetadataRequest();
  // Has to precede the version test below, which would otherwise take a personal message for typed
  // data.
  if (signature?.type === ApprovalType.PersonalSign) return <PersonalSign request={signature} />;
  if (signature && signature.version !== 'V1') return <TypedSignV3V4 />;
  // Only version V1 is left here, whose data are passed on as a list of fields.
  if (signature) return <TypedSignV1 fields={signature.messageParams.data} />;
  if (batch) return <TransactionBatchInfo batch={batch} />;
  const TransactionInfo = view?.Info ?? CallInfo;
  // Renders nothing while there is no request of any of these kinds.
  return transaction ? <TransactionInfo /> : null;
}
