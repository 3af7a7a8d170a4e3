import { correctedNow } from '@nembra/controller-host';
import { QuoteCountdown } from '@nembra/design-system';
import { useEffect, useState } from 'react';
import { strings } from '~/locales/i18n';

type Quote = { quoteId: string; expiresAt: string };

/** A quote does not tell when it was made. What it has left at first sight is its life. */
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

/** The countdown runs on the phone's clock, which need not be that of the programme. */
function seeQuote({ quoteId, expiresAt }: Quote) {
  const lifeMs = Math.max(1, Date.parse(expiresAt) - correctedNow());
  return { quoteId, lifeMs, endsAt: Date.now() + lifeMs };
}
