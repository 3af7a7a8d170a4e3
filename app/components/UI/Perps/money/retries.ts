import { usePerpsTrading } from '../trading/usePerpsTrading';

// For the activity, where a payment that has failed can be begun anew.
export const usePerpsDepositRetry = () => usePerpsTrading().deposit;
export const usePerpsWithdrawalRetry = () => usePerpsTrading().withdrawWithConfirmation;
