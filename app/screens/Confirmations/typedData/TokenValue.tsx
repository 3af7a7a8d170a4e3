import { shortenString } from '@nembra/primitives';
import { TOKEN_VALUE_UNLIMITED_THRESHOLD } from '~/constants/confirmations';
import { locale, strings } from '~/locales/i18n';
import { formatAmount, formatAmountMaxPrecision } from '~/util/amounts';
import { calcTokenAmount } from '~/util/transactions';
import { TooltipText } from '../rows/TooltipText';

const LONGEST_TEXT = 15;

/** A token amount among the fields of typed data. `value` is in the smallest unit. */
export function TokenValue({ label, value, decimals }: { label: string; value: string; decimals: number }) {
  const amount = calcTokenAmount(value, decimals);
  const text = shortenString(formatAmount(locale, amount), {
    truncatedCharLimit: LONGEST_TEXT,
    truncatedStartChars: LONGEST_TEXT,
    truncatedEndChars: 0,
    skipCharacterInEnd: true,
  });
  return (
    <TooltipText
      label={label}
      text={amount.gte(TOKEN_VALUE_UNLIMITED_THRESHOLD) ? strings('confirm.unlimited') : text}
      tooltip={formatAmountMaxPrecision(locale, amount)}
    />
  );
}
