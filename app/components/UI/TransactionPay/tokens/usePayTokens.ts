import type { PayToken } from '~/selectors/payTokens';
import { useTransactionPayWithdraw } from '../state/payState';
import { useTransactionPayAvailableTokens } from './useTransactionPayAvailableTokens';
import { useWithdrawTokens } from './useWithdrawTokens';

/** The tokens to choose from: those that can pay, or those in which a withdrawal can be received. */
export function usePayTokens(): PayToken[] {
  const { isWithdraw } = useTransactionPayWithdraw();
  const { availableTokens } = useTransactionPayAvailableTokens();
  const withdrawTokens = useWithdrawTokens();
  return isWithdraw ? withdrawTokens : availableTokens;
}
