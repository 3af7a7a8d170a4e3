import type { PayToken } from '~/selectors/payTokens';
import { useTransactionPayWithdraw } from '../state/payState';
import { useTransactionPayAvailableTokens } from './useTransactionPayAvailableTokens';
import { useWithdrawTokens } from './useWithdrawTokens';

/** What the user can choose from: what they have, or what a withdrawal can arrive as. */
export function usePayTokens(): PayToken[] {
  const { isWithdraw } = useTransactionPayWithdraw();
  const { availableTokens } = useTransactionPayAvailableTokens();
  const withdrawTokens = useWithdrawTokens();
  return isWithdraw ? withdrawTokens : availableTokens;
}
