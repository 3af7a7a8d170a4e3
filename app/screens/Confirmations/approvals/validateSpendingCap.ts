/*
 * Checks a typed limit in a fixed order, so that each test can rely on the ones before it.
 */
import { ApproveMethod } from '@nembra/transaction-controller';
import { strings, type TextKey } from '~/locales/i18n';

const ZERO_ERRORS: Partial<Record<ApproveMethod, TextKey>> = {
  [ApproveMethod.INCREASE_ALLOWANCE]: 'confirm.edit_spending_cap_modal.no_zero_error_increase_allowance',
  [ApproveMethod.DECREASE_ALLOWANCE]: 'confirm.edit_spending_cap_modal.no_zero_error_decrease_allowance',
};

/** False for a valid limit, otherwise the error. */
export function validateSpendingCap(
  value: string | undefined,
  decimals: number,
  approveMethod: ApproveMethod,
): string | false {
  if (!value?.trim()) return strings('confirm.edit_spending_cap_modal.no_empty_error');
  const amount = withPoint(value);
  // Accepts "5", "0.5" and ".5", but not "5." or a sign. Just the first comma becomes a point, so
  // "1,000,5" turns into "1.000,5" and fails.
  if (!/^(\d*\.)?\d+$/.test(amount)) return strings('confirm.edit_spending_cap_modal.invalid_number_error');
  if (!/[1-9]/.test(amount))
    return strings(ZERO_ERRORS[approveMethod] ?? 'confirm.edit_spending_cap_modal.no_zero_error');
  const [, fraction = ''] = amount.split('.');
  // Trailing zeros count: with 2 decimals, "1.500" has 3 fraction digits and gives the error.
  return fraction.length > decimals && strings('confirm.edit_spending_cap_modal.no_extra_decimals_error');
}

/** Many keyboards offer only a comma. */
export const withPoint = (typed: string) => typed.replace(',', '.');
