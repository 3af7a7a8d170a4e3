import type { BridgeToken } from '@nembra/bridge-controller';
import { parseAmount } from '@nembra/primitives';
import { locale } from '~/locales/i18n';
import { formatAmountWithLocaleSeparators, withDecimalMark } from '~/util/amounts';

const MOST_DECIMALS = 5;
const MINIMUM_DISPLAY_THRESHOLD = '0.00001';

/** Formats a balance, such as "1,234.56789 ETH". A very small one is shown as "less than" the smallest amount. */
export function useFormattedBalanceWithThreshold(
  balance: string | undefined,
  token: Pick<BridgeToken, 'symbol'> | undefined,
): string | undefined {
  if (!token?.symbol || balance === undefined) return undefined;
  const size = Number(balance);
  if (size > 0 && size < Number(MINIMUM_DISPLAY_THRESHOLD)) {
    return `< ${withDecimalMark(locale, MINIMUM_DISPLAY_THRESHOLD)}`;
  }
  const cut = parseAmount(balance, MOST_DECIMALS);
  return `${cut ? formatAmountWithLocaleSeparators(cut) : balance} ${token.symbol}`;
}
