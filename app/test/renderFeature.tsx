import type { TestWallet } from 'local-world/wallets';
import { type ComponentType, Fragment, type ReactNode } from 'react';
import { onTestFinished } from 'vitest';
import { render } from 'vitest-browser-react';
import { AppProviders } from '~/AppProviders';
import { UIMessengerProvider } from '~/contexts/messengers';
import { uiMessenger } from '~/core/Engine';
import { NavigationRoot } from '~/navigation/NavigationRoot';
import { RouteNames } from '~/navigation/routes';
import { createStack, type ScreenTable } from '~/util/navigation/createStack';
import { addDeviceVerificationCodeScreenOptions as asSheet } from '~/util/navigation/nativeStackOptions';
import type { SomeTables } from '~/util/tables';
import { gatherTestTables } from './gatherTestTables';
import { ALL_ROUTES, Empty, waitForNavigation } from './renderScreen';
import { startSignedInWallet } from './startWallet';

export type Feature = {
  /** Added to `MainNavigator`. */
  screens?: ScreenTable;
  /** Added to `HomeTabs`. */
  tabs?: ScreenTable;
  /** Added to `RootModalFlow`. */
  sheets?: ScreenTable;
  /** Added to `RootNavigator`. */
  rootScreens?: ScreenTable;
  /** Replaces the home screen, which is empty by default. */
  home?: ComponentType;
  /** Rendered beside the screens, like `ConfirmRoot`. */
  hosts?: ReactNode;
  /** Wraps the screens, like the providers of the main navigator. */
  provider?: ComponentType<{ children: ReactNode }>;
  /** The table entries that the test needs. Apart from them, host screens have only their own. */
  tables?: SomeTables;
};

const { HOME_TABS, MAIN_FLOW, MODAL, ONBOARDING, TRANSACTIONS_VIEW, WALLET, WALLET_VIEW } = RouteNames;

/**
 * Opens a test wallet with the screens of one feature, and starts at the home screen. The navigators are nested as in
 * the app, so going back works; all other routes are empty screens. There is no login screen and no saga: for these,
 * use `renderSignedInApp`.
 *
 *     await renderFeature({ screens: SEND_SCREENS }, testWallets.new);
 *     NavigationHolder.navigation?.navigate(RouteNames.SEND.DEFAULT);
 */
export async function renderFeature(feature: Feature, wallet?: TestWallet) {
  const { store, stop } = await startSignedInWallet(wallet);
  onTestFinished(stop);
  gatherTestTables(feature.tables);
  const Root = createRoot(feature);
  const Provider = feature.provider ?? Fragment;
  const rendered = await render(
    <AppProviders store={store}>
      <NavigationRoot>
        <UIMessengerProvider value={uiMessenger}>
          <Provider>
            <Root />
          </Provider>
          {feature.hosts}
        </UIMessengerProvider>
      </NavigationRoot>
    </AppProviders>,
  );
  // These callbacks run in reverse order, so the screens are unmounted before the Engine stops.
  onTestFinished(() => rendered.unmount());
  await waitForNavigation();
  return Object.assign(rendered, { store });
}

function createRoot({ screens, tabs: own, sheets, rootScreens, home = Empty }: Feature) {
  const walletTab = stackOf({ [WALLET.TAB_STACK_FLOW]: stackOf({ [WALLET_VIEW]: screenOf(home) }) });
  const tabs = stackOf({ [WALLET.HOME]: walletTab, [TRANSACTIONS_VIEW]: screenOf(Empty), ...own });
  const present: ScreenTable = {
    [ONBOARDING.HOME_NAV]: stackOf({ [MAIN_FLOW]: stackOf({ [HOME_TABS]: tabs, ...screens }) }),
    ...rootScreens,
    ...(sheets && { [MODAL.ROOT_MODAL_FLOW]: { ...screenOf(createStack(sheets, asSheet)), options: asSheet } }),
  };
  const taken = new Set(namesIn(present));
  const absent = [...ALL_ROUTES].filter((name) => !taken.has(name)).map((name) => [name, screenOf(Empty)]);
  return createStack({ ...present, ...Object.fromEntries(absent) });
}

const screenOf = (component: ComponentType) => ({ getComponent: () => component });
const stackOf = (screens: ScreenTable) => screenOf(createStack(screens));

function namesIn(screens: ScreenTable = {}): string[] {
  return Object.entries(screens).flatMap(([name, { getComponent }]) => [
    name,
    ...namesIn((getComponent() as { screens?: ScreenTable }).screens),
  ]);
}
