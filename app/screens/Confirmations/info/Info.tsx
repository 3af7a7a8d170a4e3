import { useTokenAmount } from '../amounts/TransferProvider';
import { ContractCallInfo } from './ContractCallInfo';
import { TransferInfo } from './TransferInfo';

/** The view of the request. A transaction without one of its own is shown as the call that it is. */
export function Info() {
  const transfer = useTokenAmount();
  return transfer ? <TransferInfo transfer={transfer} /> : <ContractCallInfo />;
}
