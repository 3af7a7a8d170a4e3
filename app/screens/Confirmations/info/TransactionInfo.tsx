import { readAccountTypeChange } from '../accountType/readAccountTypeChange';
import { SwitchAccountType } from '../accountType/SwitchAccountType';
import { useTokenAmount } from '../amounts/TransferProvider';
import { useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';
import { ContractCallInfo } from './ContractCallInfo';
import { TransferInfo } from './TransferInfo';

/** What has the type of a transfer need not read as one. */
export function TransferOrCallInfo() {
  const transfer = useTokenAmount();
  return transfer ? <TransferInfo transfer={transfer} /> : <CallInfo />;
}

export function CallInfo() {
  return readAccountTypeChange(useTransactionMetadataRequest())?.isAlone ? <SwitchAccountType /> : <ContractCallInfo />;
}
