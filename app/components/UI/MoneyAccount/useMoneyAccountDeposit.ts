import { initiateDeposit, initiateWithdrawal } from './flows';

const DEPOSIT = { initiateDeposit };
const WITHDRAWAL = { initiateWithdrawal };

/** `initiateDeposit` puts money into the money account, paid with any token. It fails when there is nothing to confirm. */
export const useMoneyAccountDeposit = () => DEPOSIT;

/** `initiateWithdrawal` takes money out of it, to arrive as any token. */
export const useMoneyAccountWithdrawal = () => WITHDRAWAL;
