/*
 * Throws unless all three amounts are unsigned decimal strings and the total is exactly the sum of
 * the other two.
 */
import type { MoneyAccountBalance } from '../types';
import { MoneyAccountBalanceValidationError } from './errors';

const FIELDS = ['kusdBalance', 'vkusdValueInKusd', 'totalBalance'] as const;

export function assertValidBalanceAmounts(balance: MoneyAccountBalance): void {
  for (const field of FIELDS) {
    const value = balance[field];
    // A uint256 has at most 78 digits.
    if (typeof value === 'string' && /^\d{1,78}$/.test(value)) continue;
    throw new MoneyAccountBalanceValidationError(
      `Invalid ${field}: expected a non-negative integer string, got '${value}'`,
    );
  }
  // The loop has to run first, since `BigInt` throws a plain SyntaxError for '1.5' and accepts
  // '-1'.
  const { kusdBalance: kusd, totalBalance: total, vkusdValueInKusd: vkusd } = balance;
  if (BigInt(kusd) + BigInt(vkusd) === BigInt(total)) return;
  throw new MoneyAccountBalanceValidationError(
    `Invalid balance invariant: totalBalance (${total}) must equal kusdBalance (${kusd}) + vkusdValueInKusd (${vkusd})`,
  );
}
