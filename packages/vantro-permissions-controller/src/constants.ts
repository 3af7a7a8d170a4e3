export const EXECUTION_PERMISSION_EXPIRY_RULE_TYPE = 'expiry';
export const EXECUTION_PERMISSION_PAYEE_RULE_TYPE = 'payee';
export const EXECUTION_PERMISSION_REDEEMER_RULE_TYPE = 'redeemer';

export const DELEGATION_FRAMEWORK_VERSION = '1.3.0';

/** Used as the duration of a period that never ends. */
export const UINT256_MAX = 2n ** 256n - 1n;

const HOUR = 3_600;
const DAY = 24 * HOUR;

/** In seconds. */
export const Period = {
  hour: HOUR,
  day: DAY,
  week: 7 * DAY,
  fortnight: 14 * DAY,
  month: 30 * DAY,
  year: 365 * DAY,
} as const;

/** In seconds. A longer period is treated as a one-time allowance. */
export const MAX_PERIOD_DURATION = 10 * Period.year;
