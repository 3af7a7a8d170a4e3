import { readAccountTypeChange } from '../accountType/readAccountTypeChange';
import { SwitchAccountType } from '../accountType/SwitchAccountType';
import { useTokenAmount } from '../amounts/TransferProvider';
import { ApproveInfo } from '../approvals/ApproveInfo';
import { useApproveTransactionData } from '../approvals/useApproveTransactionData';
import { useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';
import { ContractCallInfo } from './ContractCallInfo';
import { TransferInfo } from './TransferInfo';

/** What has the type of a transfer need not read as one. */
export function TransferOrCallInfo() {
  const transfer = useTokenAmount();
  return transfer ? <TransferInfo transfer={transfer} /> : <CallInfo />;
}

/** What the call does decides, not the type that it came with. */
export function CallInfo() {
  const approval = useApproveTransactionData();
  if (readAccountTypeChange(useTransactionMetadataRequest())?.isAlone) return <SwitchAccountType />;
  return approval?.isAlone ? <ApproveInfo approval={approval} /> : <ContractCallInfo />;
}
