import type { Hex } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { selectAccountOverrideByTransactionId } from '~/selectors/transactionPayController';
import type { RootState } from '~/store/types';
import { isTransactionPayWithdraw } from '~/util/pay';
import { useTransactionMetadataRequest } from './useTransactionMetadataRequest';

/** The account that the user chose to pay with instead of the sender. */
export function useTransactionAccountOverride(): Hex | undefined {
  const id = useTransactionMetadataRequest()?.id;
  return useSelector((state: RootState) => selectAccountOverrideByTransactionId(state, id));
}

/** The account whose money is spent. For a withdrawal this is always the sender. */
export function useTransactionPayingAccount(): Hex | undefined {
  const transaction = useTransactionMetadataRequest();
  const override = useTransactionAccountOverride();
  const from = transaction?.txParams.from;
  return isTransactionPayWithdraw(transaction) ? from : (override ?? from);
}
