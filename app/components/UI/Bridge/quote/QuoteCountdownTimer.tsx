import { QuoteCountdown } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { strings } from '~/locales/i18n';
import { useBridgeQuoteDataContext } from './BridgeQuoteDataProvider';

/** The time until the next quote, or until this one expires. */
export function QuoteCountdownTimer({ children }: { children: ReactNode }) {
  const { quotesLastFetchedMs, refreshRateMs, isGoingToRefresh, isExpired } = useBridgeQuoteDataContext();
  return (
    <QuoteCountdown
      expiresAt={(quotesLastFetchedMs ?? Date.now()) + refreshRateMs}
      lifeMs={refreshRateMs}
      describe={({ seconds, clock }) => {
        if (isExpired) return strings('bridge.quote_expired');
        if (seconds === 0) return strings('bridge.quote_refreshing');
        return strings(isGoingToRefresh ? 'bridge.new_quote_in' : 'bridge.quote_holds_for', { clock });
      }}
    >
      {children}
    </QuoteCountdown>
  );
}
