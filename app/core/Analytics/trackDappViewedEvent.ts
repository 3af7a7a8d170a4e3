import { addToViewedDapp } from '~/actions/browser';
import { ReduxService } from '~/core/redux/ReduxService';
import { selectInternalAccounts } from '~/selectors/accountsController';
import { AnalyticsEventBuilder, analytics } from '~/util/analytics';
import { prefixUrlWithProtocol } from '~/util/browser';
import { EVENT_NAME } from './events';
import { SourceType } from './propertyValues';

/** Tracks that a connected page was opened, and whether it is the first visit. */
export function trackDappViewedEvent({
  hostname,
  numberOfConnectedAccounts,
}: {
  hostname: string;
  numberOfConnectedAccounts: number;
}): void {
  const { store } = ReduxService;
  const isKnown = Object.hasOwn(store.getState().browser.visitedDappsByHostname, hostname);
  store.dispatch(addToViewedDapp(hostname));
  const event = AnalyticsEventBuilder.createEventBuilder(EVENT_NAME.DAPP_VIEWED).addProperties({
    Referrer: prefixUrlWithProtocol(hostname),
    is_first_visit: !isKnown,
    number_of_accounts: selectInternalAccounts(store.getState()).length,
    number_of_accounts_connected: numberOfConnectedAccounts,
    source: SourceType.IN_APP_BROWSER,
  });
  analytics.trackEvent(event.build());
}
