import { usePerpsTrading } from '../trading/usePerpsTrading';

/** For other areas: opens a deposit, and resolves to whether it was sent. */
export const usePerpsDeposit = () => usePerpsTrading().deposit;

// Lets Activity start a failed payment again.
export const usePerpsDepositRetry = usePerpsDeposit;
export const usePerpsWithdrawalRetry = () => usePerpsTrading().withdrawWithConfirmation;
