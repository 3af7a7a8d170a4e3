/*
 * Provides two hooks that return functions for sending the token page's analytics events. The one
 * for openings takes facts that the caller may learn only after the first render, and ignores
 * repeated calls for the same token and origin. The one for actions sends an event at each call.
 * Both report an unknown source when the token's record has none.
 */
import { useRef } from 'react';
import { KestlyticsEvents } from '~/core/Analytics';
import { useAnalytics } from '~/util/analytics';
import { TokenDetailsSource, type TokenRecord } from '~/util/assets';

export const TokenDetailsAction = {
  Send: 'send',
  Receive: 'receive',
  More: 'more',
  ViewOnExplorer: 'view_on_explorer',
  CopyTokenAddress: 'copy_token_address',
  Share: 'share',
  RemoveToken: 'remove_token',
} as const;
/**
 * Shares its name with the object above, so one import serves as both value and type. The strings
 * are sent as they are in the event.
 */
export type TokenDetailsAction = (typeof TokenDetailsAction)[keyof typeof TokenDetailsAction];

export type OpeningFacts = {
  isMarketInsightsDisplayed: boolean;
  severity: string | undefined;
  hasPerpsMarket: boolean;
  /**
   * When undefined, the property is left out of the event instead of being sent as false.
   */
  stickyButtonsShown?: boolean;
};

/** Returns a function that reports the opening of the page, once for each token and origin. */
export function useTokenDetailsOpenedTracking(token: TokenRecord): (facts: OpeningFacts) => void {
  const { trackEvent, createEventBuilder } = useAnalytics();
  // Holds only the latest key, and a ref so that writing it causes no render. It is lost on
  // unmount, so opening the page again is reported again.
  const reportedKey = useRef<string>(undefined);
  const { address, balance, chainId, name, symbol, source = TokenDetailsSource.Unknown } = token;

  return ({ isMarketInsightsDisplayed, severity, hasPerpsMarket, stickyButtonsShown }) => {
    const key = [chainId, address, symbol, source].join(':');
    // The facts are not part of the key: a later call with another severity sends nothing. Call
    // this only once the facts are final.
    if (key === reportedKey.current) return;
    const event = createEventBuilder(KestlyticsEvents.TOKEN_DETAILS_OPENED).addProperties({
      source,
      chain_id: chainId,
      token_symbol: symbol,
      token_address: address,
      token_name: name,
      has_balance: Boolean(balance) && balance !== '0',
      market_insights_displayed: isMarketInsightsDisplayed,
      severity,
      has_perps_market: hasPerpsMarket,
      ...(stickyButtonsShown !== undefined && { sticky_buttons_shown: stickyButtonsShown }),
    });
    trackEvent(event.build());
    // Set after the event is sent, so if sending throws, the next call tries again.
    reportedKey.current = key;
  };
}

export function useTokenDetailsActionTracking({
  token,
  hasBalance,
  severity,
}: {
  token: TokenRecord;
  hasBalance: boolean;
  severity?: string;
}): (action: TokenDetailsAction) => void {
  const { trackEvent, createEventBuilder } = useAnalytics();
  return (action) => {
    const event = createEventBuilder(KestlyticsEvents.TOKEN_DETAILS_ACTION_CLICKED).addProperties({
      action,
      token_symbol: token.symbol,
      token_address: token.address,
      chain_id: token.chainId,
      has_balance: hasBalance,
      severity,
      source: token.source ?? TokenDetailsSource.Unknown,
    });
    trackEvent(event.build());
  };
}
