/*
 * Tests what happens around the home screen of a signed-in wallet: watching the connection,
 * noticing a blocked region, and answering network changes with a toast, a token filter and a
 * warning. The timing rules run on faked timers against the hook or Main alone. The other tests
 * drive the whole app through a simulated phone, a replaced fetch and the controllers.
 */
import { NODARA_BLOCKED_KEY } from '@nembra/network-controller';
import { CHAIN_IDS, type Hex } from '@nembra/primitives';
import { testWallets } from 'local-world/wallets';
import { View } from 'react-native';
import { Provider } from 'react-redux';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderHook } from 'vitest-browser-react';
import { EngineHolder } from '~/core/Engine/holder';
import { addPopularNetwork, onSetRpcTarget } from '~/core/Networks';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { buildSettings } from '~/platform/build-settings';
import { reachability } from '~/platform/reachability';
import { simulatedPhone } from '~/platform/simulated-phone';
import { getNodaraBlockedSelector } from '~/selectors/nodaraAvailability';
import { expectRoute } from '~/test/currentRoute';
import { renderApp, renderSignedInApp, submitPassword } from '~/test/renderApp';
import { renderScreen } from '~/test/renderScreen';
import { installWallet, startSignedInWallet } from '~/test/startWallet';
import { Main } from './Main';
import { useConnectionHandler } from './useConnectionHandler';

const press = (name: string) => page.getByRole('button', { name }).click();

function addNetwork(chainId: Hex, nickname: string): Promise<void> {
  // The address form takes the chain ID in decimal: 0x7a6a becomes 31338.
  const rpcUrl = buildSettings.failoverNodeUrlForm.replace('{chainId}', String(Number(chainId)));
  return addPopularNetwork({ chainId, nickname, ticker: 'ETH', rpcUrl, rpcPrefs: {} });
}

// A test that fails midway does not reach its own clean-up, and faked timers or a replaced fetch
// would then spoil the next test.
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

describe('the connection', () => {
  it.each([
    { reports: [false], opens: true },
    { reports: [false, false], opens: true },
    { reports: [false, null], opens: true },
    { reports: [false, true], opens: false },
    { reports: [true, undefined], opens: false },
  ])('reported as $reports opens the offline screen: $opens', async ({ reports, opens }) => {
    const wallet = await startSignedInWallet();
    const navigation = { navigate: vi.fn() };
    const { result, act } = await renderHook(() => useConnectionHandler(navigation), {
      wrapper: ({ children }) => <Provider store={wallet.store}>{children}</Provider>,
    });
    // Only these two are faked, and only after the hook is rendered, so starting the wallet and
    // the first drawing run in real time.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    for (const isConnected of reports) {
      await act(() => result.current.connectionChangeHandler({ isConnected }));
      vi.advanceTimersByTime(1000);
    }
    expect(navigation.navigate).not.toHaveBeenCalled();
    // Brings the clock to exactly 3000 ms after the first report. With two reports 2000 ms have
    // passed, so 1000 remain. A second false or null at 1000 ms must therefore not restart the
    // wait, or nothing would open before 4000 ms.
    vi.advanceTimersByTime(3000 - reports.length * 1000);
    expect(navigation.navigate).toHaveBeenCalledTimes(opens ? 1 : 0);
    vi.useRealTimers();
    await wallet.stop();
  });

  it('is not watched by a screen that closed at once', async () => {
    const wallet = await startSignedInWallet();
    const subscribe = vi.spyOn(reachability, 'subscribe');
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const screen = await renderScreen(
      () => (
        <Main>
          <View testID="inside" />
        </Main>
      ),
      { store: wallet.store },
    );
    // Waits by animation frames, which are not faked. A wait by setTimeout would never end here,
    // because nothing moves the clock meanwhile.
    while (!screen.getByTestId('inside').query()) await new Promise(requestAnimationFrame);
    await screen.unmount();
    // A subscription that was only delayed, and not cancelled when the screen closed, would happen
    // now.
    vi.advanceTimersByTime(1000);
    expect(subscribe).not.toHaveBeenCalled();
    vi.useRealTimers();
    await wallet.stop();
  });

  it('closes the offline screen when it is back', async () => {
    await renderSignedInApp();
    simulatedPhone.set({ isOnline: false });
    await expectRoute('OfflineMode');
    // Trying again while still offline must leave the screen open with an explanation.
    await press('Try again');
    await expect.element(page.getByText('There is still no connection.')).toBeVisible();
    simulatedPhone.set({ isOnline: true });
    await expectRoute(RouteNames.WALLET_VIEW);
  });
});

it('reports a blocked region until another node is chosen', async () => {
  // Kept before fetch is replaced, so that requests other than the blocked ones can go through
  // without calling the replacement again.
  const realFetch = globalThis.fetch;
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, options) =>
    String(url).includes('/v3/')
      ? Response.json({ error: NODARA_BLOCKED_KEY }, { status: 403 })
      : realFetch(url, options),
  );
  await installWallet(testWallets.funded);
  const { store } = await renderApp();
  await submitPassword(testWallets.funded.password);
  await expectRoute('OfflineMode');
  expect(getNodaraBlockedSelector(store.getState())).toBe(true);
  await press('Got it');
  // Adding a network also selects it, which takes the wallet away from the blocked node.
  await addNetwork('0x7a6a', 'My node');
  await expect.poll(() => getNodaraBlockedSelector(store.getState())).toBe(false);
});

it('reacts to network changes: a toast, the token filter, and a warning for a network that is shut down', async () => {
  await renderSignedInApp();
  const { NetworkController, PreferencesController } = EngineHolder.context;
  const first = NetworkController.getNetworkConfigurationByNetworkClientId(
    NetworkController.state.selectedNetworkClientId,
  )!;
  const getFilter = () => PreferencesController.state.tokenNetworkFilter;
  const toast = page.getByTestId('toast');
  await expect.element(toast).not.toBeInTheDocument();

  PreferencesController.setTokenNetworkFilter({ '0x1': true, '0xa': false });
  // The toast may disappear before the new network has answered.
  const added = addNetwork(CHAIN_IDS.GOERLI, 'Goerli');
  await expect.element(toast).toHaveTextContent('Goerli was added');
  await added;
  // A filter with several entries gains the new network and keeps the others as they were,
  // including the one that is false.
  await expect.poll(getFilter).toEqual({ '0x1': true, '0xa': false, [CHAIN_IDS.GOERLI]: true });
  const warning = page.getByRole('alert').filter({ hasText: 'shut down' });
  await warning.getByRole('button', { name: 'Learn more' }).click();
  await press('Choose another network');
  await expectRoute(RouteNames.SHEET.NETWORK_SELECTOR);
  // Returns to the home, where the warning still stands because Goerli is still selected.
  NavigationHolder.navigation?.goBack();
  await warning.getByRole('button', { name: 'Close' }).click();
  await expect.element(warning).not.toBeInTheDocument();

  // A filter on the selected network alone follows the switch instead of gaining a second entry.
  PreferencesController.setTokenNetworkFilter({ [CHAIN_IDS.GOERLI]: true });
  await onSetRpcTarget(first);
  await expect.poll(getFilter).toEqual({ [first.chainId]: true });
  NetworkController.removeNetwork(CHAIN_IDS.GOERLI);
  await expect.element(toast).toHaveTextContent('Goerli was removed');
});
