/*
 * Sets up the test of a prefilled amount for money account deposits. The variant keys are also the
 * list of valid groups, so a new variant is accepted for analytics without a second edit.
 */
import { EVENT_NAME } from '~/core/Analytics';
import type { ABTestAnalyticsMapping } from '../types';

export const MONEY_ACCOUNT_DEPOSIT_PREFILL_AB_KEY = 'moneyAccountDepositPrefillAbtest';
/** Whether a deposit into the money account opens with an amount in it. */
export const MONEY_ACCOUNT_DEPOSIT_PREFILL_VARIANTS = {
  control: { prefillEnabled: false },
  treatment: { prefillEnabled: true },
} as const;

/**
 * Shared by the three transaction events, so their conditions can't drift apart. A transaction
 * with another `qx_pay_use_case`, or none, doesn't carry the test.
 */
const ofDeposit = { qx_pay_use_case: 'money_account_deposit' };

export const MONEY_ACCOUNT_DEPOSIT_PREFILL_AB_TEST_ANALYTICS_MAPPING: ABTestAnalyticsMapping = {
  flagKey: MONEY_ACCOUNT_DEPOSIT_PREFILL_AB_KEY,
  validVariants: Object.keys(MONEY_ACCOUNT_DEPOSIT_PREFILL_VARIANTS),
  eventNames: [EVENT_NAME.TRANSACTION_ADDED, EVENT_NAME.TRANSACTION_SUBMITTED, EVENT_NAME.TRANSACTION_FINALIZED],
  eventPropertyRequirements: {
    [EVENT_NAME.TRANSACTION_ADDED]: ofDeposit,
    [EVENT_NAME.TRANSACTION_SUBMITTED]: ofDeposit,
    [EVENT_NAME.TRANSACTION_FINALIZED]: ofDeposit,
  },
};
