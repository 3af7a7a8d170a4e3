import { Text, TextColor, TextVariant } from '@nembra/design-system';
import { isNoOpQuote, type TransactionPayQuote, TransactionPayStrategy } from '@nembra/transaction-pay-controller';
import { strings } from '~/locales/i18n';
import { useTransactionPayQuotes } from '../state/payData';

/** Names the service that pays out on another network, because no simulation can check the payout in advance. */
export function TrustedServiceNote() {
  const quotes = useTransactionPayQuotes() ?? [];
  const crossing = quotes.find(
    (quote) => !isNoOpQuote(quote) && quote.request.sourceChainId !== quote.request.targetChainId,
  );
  if (!crossing) return null;
  return (
    <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="py-2">
      {strings('bridge.trusted', { provider: nameService(crossing) })}
    </Text>
  );
}

function nameService({ original, strategy }: TransactionPayQuote): string {
  const { provider } = (original ?? {}) as { provider?: string };
  // After a purchase, the payment continues with the same service as other payments.
  const name = provider || (strategy === TransactionPayStrategy.Fiat ? TransactionPayStrategy.Relay : strategy);
  return name.charAt(0).toUpperCase() + name.slice(1);
}
