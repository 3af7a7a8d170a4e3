import { KestlyticsEvents } from '~/core/Analytics';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { type RouteName, RouteNames, type RouteParams } from '~/navigation/routes';
import { AnalyticsEventBuilder, analytics } from '~/util/analytics';
import { openInMain } from '~/util/navigation/openInMain';

const { HOME_TABS, MONEY } = RouteNames;

/** Opens the money tab from anywhere, and closes the screens above it. */
export function openMoneyHome(screen: RouteName = MONEY.HOME): void {
  const { navigation } = NavigationHolder;
  if (!navigation) return;
  const params = { screen: MONEY.ROOT, params: { screen, initial: screen === MONEY.HOME, pop: true } };
  openInMain(navigation, { screen: HOME_TABS, params, pop: true });
}

/** Opens the money tab and reports what the user pressed. The tab has no button in the tab bar. */
export function openMoneyTab(source: 'balance_card' | 'balance_breakdown' | 'link' | 'earn_banner'): void {
  const event = AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents.MONEY_TAB_PRESSED);
  analytics.trackEvent(event.addProperties({ source }).build());
  openMoneyHome();
}

type Sheet = (typeof MONEY.MODALS)[keyof typeof MONEY.MODALS];

export function openMoneySheet<Name extends Sheet>(screen: Name, params?: RouteParams[Name]): void {
  NavigationHolder.navigation?.navigate(MONEY.MODALS.ROOT, { screen, params });
}
