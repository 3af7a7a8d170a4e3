import { usePerpsTrading } from '../trading/usePerpsTrading';

/** For other areas: asks for money to be paid in, and gives whether it has left. */
export const usePerpsDeposit = () => usePerpsTrading().deposit;

// For the activity, where a payment that has failed can be begun anew.
export const usePerpsDepositRetry = usePerpsDeposit;
export const usePerpsWithdrawalRetry = () => usePerpsTrading().withdrawWithConfirmation;
