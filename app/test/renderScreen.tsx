import { createNativeStackNavigator } from '@react-navigation/native-stack';
import type { ComponentType } from 'react';
import { vi } from 'vitest';
import { render } from 'vitest-browser-react';
import { AppProviders } from '~/AppProviders';
import { reactQueryService } from '~/core/ReactQueryService';
import { ReduxService } from '~/core/redux/ReduxService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { NavigationRoot } from '~/navigation/NavigationRoot';
import { LITERAL_ROUTE_NAMES, type RouteName, RouteNames, type RouteParams } from '~/navigation/routes';
import { createStore } from '~/store/createStore';
import type { AppStore, RootState } from '~/store/types';
import { getAllRouteValues } from '~/util/navigation/navUtils';
import type { SomeTables } from '~/util/tables';
import { gatherTestTables } from './gatherTestTables';

export type RenderScreenOptions<Name extends RouteName> = {
  name?: Name;
  params?: RouteParams[Name];
  /** Slices of the state that differ from a new wallet's. */
  state?: Partial<RootState>;
  /** An existing store, such as the one of `startWallet`. */
  store?: AppStore;
  /** The table entries that the test needs. Apart from them, host screens have only their own. */
  tables?: SomeTables;
};

const Stack = createNativeStackNavigator();
export const ALL_ROUTES = new Set([...getAllRouteValues(RouteNames), ...LITERAL_ROUTE_NAMES]);

/**
 * Renders a screen with the real store, theme, texts and navigation. All other routes are empty screens, so that the
 * test can check which route the screen opens.
 *
 *     const screen = await renderScreen(AddressList, { params: { groupId }, store: wallet.store });
 *     await screen.getByRole('button', { name: 'Send' }).click();
 *     expect(screen.getRoute()).toMatchObject({ name: RouteNames.SEND.DEFAULT });
 */
export async function renderScreen<Name extends RouteName = RouteName>(
  screen: ComponentType,
  {
    name = 'WalletView' as Name,
    params,
    state,
    tables,
    store = createStore({ preloadedState: state }),
  }: RenderScreenOptions<Name> = {},
) {
  gatherTestTables(tables);
  ReduxService.store = store;
  reactQueryService.queryClient.clear();
  const rendered = await render(
    <AppProviders store={store}>
      <NavigationRoot>
        <Stack.Navigator initialRouteName={name} screenOptions={{ headerShown: false, animation: 'none' }}>
          <Stack.Screen name={name} component={screen} initialParams={params} />
          {[...ALL_ROUTES]
            .filter((other) => other !== name)
            .map((other) => (
              <Stack.Screen key={other} name={other} component={Empty} />
            ))}
        </Stack.Navigator>
      </NavigationRoot>
    </AppProviders>,
  );
  await waitForNavigation();
  return Object.assign(rendered, { store, getRoute: () => NavigationHolder.navigation?.getCurrentRoute() });
}

/** The first screen renders a moment before `NavigationHolder` is set. */
export function waitForNavigation() {
  return vi.waitUntil(() => NavigationHolder.navigation, { interval: 5 });
}

export function Empty() {
  return null;
}
