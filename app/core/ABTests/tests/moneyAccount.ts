/** Whether a deposit into the money account opens with an amount in it. */
export const MONEY_ACCOUNT_DEPOSIT_PREFILL_AB_KEY = 'moneyAccountDepositPrefillAbtest';
export const MONEY_ACCOUNT_DEPOSIT_PREFILL_VARIANTS = {
  control: { prefillEnabled: false },
  treatment: { prefillEnabled: true },
} as const;
