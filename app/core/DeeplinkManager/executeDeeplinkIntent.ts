import { NavigationHolder } from '~/navigation/NavigationHolder';
import { type RouteName, RouteNames } from '~/navigation/routes';
import { openInMain } from '~/util/navigation/openInMain';

const { HOME_TABS } = RouteNames;

/** The destination of a link: a tab, or a screen above the tabs from which "back" leads to `backTab`. */
export type DeeplinkIntent = {
  target:
    | { type: 'home-tab'; routeName: RouteName; params?: object }
    | { type: 'main-stack'; routeName: RouteName; params?: object; backTab?: RouteName };
};

export async function executeDeeplinkIntent({ target }: DeeplinkIntent): Promise<void> {
  const { navigation } = NavigationHolder;
  if (!navigation) throw new Error('A link has come before the screens');
  const { routeName: screen, params } = target;
  // Screens above the tabs are closed first: a half-filled form could take over the link's parameters.
  const openTab = (tab: object | undefined) =>
    openInMain(navigation, { screen: HOME_TABS, pop: true, ...(tab && { params: tab }) });
  if (target.type === 'home-tab') return openTab({ screen, params });
  openTab(target.backTab && { screen: target.backTab });
  openInMain(navigation, { screen, params });
}
