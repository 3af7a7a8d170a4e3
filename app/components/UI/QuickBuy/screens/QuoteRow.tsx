/*
 * Draws one quote as a list item and reports a press with the quote's request id, so one handler
 * can serve the whole list.
 */
import { ListItem, Skeleton } from '@nembra/design-system';
import { strings } from '~/locales/i18n';

export type QuoteRowFields = {
  providerName: string;
  /**
   * The amount and symbol are joined and trimmed, so a missing one leaves no stray space.
   */
  receiveAmount?: string;
  formattedReceiveAmountFiat?: string;
  destTokenSymbol?: string;
  formattedTotalCost?: string;
  quoteRequestId: string;
  onPress(requestId: string): void;
  /**
   * Replaces the amount with a skeleton, hides the fiat value and disables the row.
   */
  loading?: boolean;
  isSelected?: boolean;
};

/** One of several quotes: the provider, the received amount and the cost. */
export function QuoteRowView({
  providerName,
  receiveAmount,
  formattedReceiveAmountFiat,
  destTokenSymbol = '',
  formattedTotalCost,
  quoteRequestId,
  onPress,
  loading = false,
  isSelected,
}: QuoteRowFields) {
  return (
    <ListItem
      title={providerName}
      description={formattedTotalCost ? strings('quick_buy.total_cost', { amount: formattedTotalCost }) : undefined}
      value={loading ? <Skeleton width={96} height={20} /> : `${receiveAmount ?? ''} ${destTokenSymbol}`.trim()}
      subvalue={loading ? undefined : formattedReceiveAmountFiat}
      isSelected={isSelected}
      isDisabled={loading}
      onPress={() => onPress(quoteRequestId)}
      testID={`quote-row-${quoteRequestId}`}
    />
  );
}
