import { readAccountTypeChange } from '../accountType/readAccountTypeChange';
import { SwitchAccountType } from '../accountType/SwitchAccountType';
import { useTokenAmount } from '../amounts/TransferProvider';
import { ApproveInfo } from '../approvals/ApproveInfo';
import { useApproveTransactionData } from '../approvals/useApproveTransactionData';
import { useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';
import { ContractCallInfo } from './ContractCallInfo';
import { ContractDeploymentInfo } from './ContractDeploymentInfo';
import { TransferInfo } from './TransferInfo';

/** A transaction with the type of a transfer may turn out to be another call. */
export function TransferOrCallInfo() {
  const transfer = useTokenAmount();
  return transfer ? <TransferInfo transfer={transfer} /> : <CallInfo />;
}

/** The call's data decide on the view, not its declared type. */
export function CallInfo() {
  const approval = useApproveTransactionData();
  const transaction = useTransactionMetadataRequest();
  if (readAccountTypeChange(transaction)?.isAlone) return <SwitchAccountType />;
  if (transaction && !transaction.txParams.to && !transaction.nestedTransactions) return <ContractDeploymentInfo />;
  return approval?.isAlone ? <ApproveInfo approval={approval} /> : <ContractCallInfo />;
}
