import { initiateDeposit, initiateWithdrawal } from './flows';

const DEPOSIT = { initiateDeposit };
const WITHDRAWAL = { initiateWithdrawal };

/**
 * `initiateDeposit` opens a deposit into the money account, paid with any token. It throws when no confirmation can be
 * opened.
 */
export const useMoneyAccountDeposit = () => DEPOSIT;

/** `initiateWithdrawal` opens a withdrawal from the money account, received as any token. */
export const useMoneyAccountWithdrawal = () => WITHDRAWAL;
