import { readAccountTypeChange } from '../accountType/readAccountTypeChange';
import { SwitchAccountType } from '../accountType/SwitchAccountType';
import { useTokenAmount } from '../amounts/TransferProvider';
import { ApproveInfo } from '../approvals/ApproveInfo';
import { useApproveTransactionData } from '../approvals/useApproveTransactionData';
import { useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';
import { ContractCallInfo } from './ContractCallInfo';
import { ContractDeploymentInfo } from './ContractDeploymentInfo';
import { TransferInfo } from './TransferInfo';

/** What has the type of a transfer need not read as one. */
export function TransferOrCallInfo() {
  const transfer = useTokenAmount();
  return transfer ? <TransferInfo transfer={transfer} /> : <CallInfo />;
}

/** What the call does decides, not the type that it came with. */
export function CallInfo() {
  const approval = useApproveTransactionData();
  const transaction = useTransactionMetadataRequest();
  if (readAccountTypeChange(transaction)?.isAlone) return <SwitchAccountType />;
  if (transaction && !transaction.txParams.to && !transaction.nestedTransactions) return <ContractDeploymentInfo />;
  return approval?.isAlone ? <ApproveInfo approval={approval} /> : <ContractCallInfo />;
}
