import { correctedNow } from '@nembra/controller-host';
import { QuoteCountdown } from '@nembra/design-system';
import { useEffect, useState } from 'react';
import { strings } from '~/locales/i18n';

type Quote = { quoteId: string; expiresAt: string };

/** Countdown of a quote. A quote has no creation time, so its lifetime is counted from when it was first shown. */
export function QuoteTime({ quote, testID }: { quote: Quote; testID?: string }) {
  const [{ quoteId, lifeMs, endsAt }, setSeen] = useState(() => seeQuote(quote));
  useEffect(() => {
    if (quoteId !== quote.quoteId) setSeen(seeQuote(quote));
  }, [quoteId, quote]);
  return (
    <QuoteCountdown
      expiresAt={endsAt}
      lifeMs={lifeMs}
      describe={({ seconds }) => strings('ecosystem.holds_for', { seconds })}
      testID={testID}
    />
  );
}

/** Converts the expiry to the phone's clock, which may differ from the back end's. */
function seeQuote({ quoteId, expiresAt }: Quote) {
  const lifeMs = Math.max(1, Date.parse(expiresAt) - correctedNow());
  return { quoteId, lifeMs, endsAt: Date.now() + lifeMs };
}
