import { ApprovalType } from '@nembra/primitives';
import { readAccountTypeChange } from '../accountType/readAccountTypeChange';
import { SwitchAccountType } from '../accountType/SwitchAccountType';
import { useTokenAmount } from '../amounts/TransferProvider';
import { useSignatureRequest } from '../request/useSignatureRequest';
import { useTransactionBatchesMetadata, useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';
import { PersonalSign } from '../signatures/PersonalSign';
import { TypedSignV1 } from '../signatures/TypedSignV1';
import { ContractCallInfo } from './ContractCallInfo';
import { TransactionBatchInfo } from './TransactionBatchInfo';
import { TransferInfo } from './TransferInfo';

/** The view of the request. A transaction without one of its own is shown as the call that it is. */
export function Info() {
  const signature = useSignatureRequest();
  const batch = useTransactionBatchesMetadata();
  const transaction = useTransactionMetadataRequest();
  const transfer = useTokenAmount();
  if (signature?.type === ApprovalType.PersonalSign) return <PersonalSign request={signature} />;
  if (signature?.version === 'V1') return <TypedSignV1 fields={signature.messageParams.data} />;
  if (batch) return <TransactionBatchInfo batch={batch} />;
  if (transfer) return <TransferInfo transfer={transfer} />;
  if (readAccountTypeChange(transaction)?.isAlone) return <SwitchAccountType />;
  return transaction ? <ContractCallInfo /> : null;
}
