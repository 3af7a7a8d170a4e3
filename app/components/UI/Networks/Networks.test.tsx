/*
 * Drives the network screens and sheets in a browser and compares the outcome with the state of
 * the Engine's controllers. The tests open a screen, act on it by test id or visible text, wait
 * for a message or route, and then read the state through `stored` and `shown`. Endpoints are
 * local chains below `worldUrl`, so the forms get real answers. Chain ids are typed in decimal or
 * hex but stored in hex, which is why both forms of one id appear in a test.
 */
import { RpcEndpointType } from '@nembra/primitives';
import { createPublicClient, http } from 'viem';
import { beforeAll, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { NavigationHolder, type NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { Main } from '~/screens/Main';
import { WalletView } from '~/screens/Wallet';
import { HOME_TABLES } from '~/tables/home';
import { MAIN_TABLES } from '~/tables/main';
import { expectRoute } from '~/test/currentRoute';
import { press, type } from '~/test/gestures';
import { type Feature, renderFeature } from '~/test/renderFeature';
import { renderScreen } from '~/test/renderScreen';
import { startSignedInWallet } from '~/test/startWallet';
import { worldUrl } from '~/test/worldUrl';
import { analytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';
import { getGlobalChainId } from '~/util/networks';
import { AddNetworkSheet } from './index';
import { NETWORK_SCREENS } from './routes';
import {
  NetworkDetailsViewSelectorsIDs as Form,
  NetworksManagementViewSelectorsIDs as List,
  NETWORK_MULTI_SELECTOR_TEST_IDS as Manager,
  NETWORK_CONNECTION_BANNER_TEST_ID,
  NETWORK_SELECTOR_TEST_IDS,
  NetworkAddedBottomSheetSelectorsIDs,
  NetworkApprovalBottomSheetSelectorsIDs,
} from './testIds';

const chainUrl = (chainId: number) => `${worldUrl}/chains/${chainId}`;
/**
 * The tests need this address not to answer. Its path is a marker that the first test looks for in
 * the reported errors.
 */
const DEAD_URL = 'http://127.0.0.1:9/secret-key';
/**
 * The holder is read at each call and not once on import, when there may be no navigation yet.
 * Without one, the call does nothing.
 */
const navigate: NavigationReference['navigate'] = (...args) => NavigationHolder.navigation?.navigate(...args);
const stored = (chainId: `0x${string}`) => Engine.context.NetworkController.getNetworkConfigurationByChainId(chainId);
/**
 * Gives the ids that are switched on, in the key order of the map. Comparisons with `toEqual`
 * therefore depend on that order too.
 */
const shown = () =>
  Object.entries(Engine.context.NetworkEnablementController.state.enabledNetworkMap.eip155 ?? {})
    .filter(([, isOn]) => isOn)
    .map(([chainId]) => chainId);
const see = (text: string | RegExp) => expect.element(page.getByText(text)).toBeVisible();
// A local chain starts at its first request, which on a busy machine takes longer than the form waits.
beforeAll(async () => {
  // A timeout of 0 switches off viem's own limit, so a slow start does not fail here. The chains
  // are started one after the other.
  for (const id of [1, 100]) await createPublicClient({ transport: http(chainUrl(id), { timeout: 0 }) }).getChainId();
});

const openNetworks = (more?: Feature) => renderFeature({ screens: NETWORK_SCREENS, ...more });
/** Adds the home and the main screen, which show parts of this feature folder. */
const WITH_HOME: Feature = { home: Home, tables: { home: () => HOME_TABLES, main: () => MAIN_TABLES } };

function Home() {
  return (
    <Main>
      <WalletView />
    </Main>
  );
}

// The form is taken through its refusals first and saved last, with the fields keeping their
// values in between. What each step expects therefore depends on what the earlier ones typed.
it('adds a network only if its endpoint serves the right chain, and deletes it while it is active', async () => {
  const reported = vi.spyOn(AppLogger, 'error');
  await openNetworks();
  navigate(RouteNames.SETTINGS.NETWORKS_MANAGEMENT);
  await press(List.ADD_CUSTOM_NETWORK_BUTTON);
  const save = page.getByTestId(Form.ADD_CUSTOM_NETWORK_BUTTON);

  await type(Form.RPC_URL_INPUT, 'http://rpc.example');
  await type(Form.NETWORK_NAME_INPUT, 'My chain');
  await see(/must begin with https/);
  // The chain id may be typed in hex: 0x1 is chain 1, which is already stored as Ethereum.
  await type(Form.CHAIN_INPUT, '0x1');
  await see(/You have this chain already, as Ethereum/);

  // 101 is 0x65, the id looked up after the click. Nothing may be stored for it, since the
  // endpoint could not confirm the chain.
  await type(Form.RPC_URL_INPUT, DEAD_URL);
  await type(Form.CHAIN_INPUT, '101');
  await type(Form.NETWORKS_SYMBOL_INPUT, 'DAI');
  await see(/isn't answering/);
  await save.click();
  expect(stored('0x65')).toBeUndefined();
  // The arguments of all reported errors are joined into one text, so the marker is found wherever
  // it might appear.
  expect(reported.mock.calls.map(String).join()).not.toContain('secret-key');

  // The endpoint now answers for 100 while the field still holds 101, so saving stays disabled
  // until the reported id is taken over.
  await type(Form.RPC_URL_INPUT, chainUrl(100));
  await page.getByTestId(Form.CHAIN_INPUT).click();
  await see(/answers for chain 100\./);
  await expect.element(save).toBeDisabled();
  await page.getByText('Use 100').click();
  // Replaces the typed symbol DAI with the suggested one, which is the one expected in the store.
  await page.getByRole('button', { name: 'XDAI' }).click();
  await save.click();

  await expectRoute(RouteNames.SETTINGS.NETWORKS_MANAGEMENT);
  expect(stored('0x64')).toMatchObject({ name: 'My chain', nativeCurrency: 'XDAI', blockExplorerUrls: [] });
  // Adding through the form also makes the network active and the only one shown.
  expect([getGlobalChainId(), shown()]).toEqual(['0x64', ['0x64']]);

  await press(List.NETWORK_MENU_BUTTON('0x64'));
  await page.getByRole('button', { name: 'Delete' }).click();
  await see(/This is the active network/);
  await press(List.DELETE_CONFIRM_BUTTON);
  // Deleting the active network must leave another one active and shown, here Ethereum. The token
  // filter has to follow, or it would still name the deleted chain.
  expect([stored('0x64'), getGlobalChainId(), shown()]).toEqual([undefined, '0x1', ['0x1']]);
  expect(Engine.context.PreferencesController.state.tokenNetworkFilter).toEqual({ '0x1': true });
});

it('shows one network or all, and switches the active network without reducing the shown ones', async () => {
  const tracked = vi.spyOn(analytics, 'trackEvent');
  await openNetworks();
  // Taken before anything is chosen, as the measure for the last check of this test.
  const all = shown();
  navigate(RouteNames.SHEET.NETWORK_MANAGER);
  await page.getByTestId(Manager.NETWORK_LIST_ITEM('eip155:8453', false)).getByText('Base').click();
  await expectRoute(RouteNames.WALLET_VIEW);
  // 8453 is 0x2105. Choosing a network in the manager both activates it and reduces the shown ones
  // to it.
  expect([getGlobalChainId(), shown()]).toEqual(['0x2105', ['0x2105']]);
  expect(tracked.mock.calls.find(([{ name }]) => name === 'Network Switched')?.[0].properties).toMatchObject({
    chain_id: '8453',
    from_network: 'All popular networks',
  });

  // All networks are shown again first, because the switch below could not prove that it keeps
  // them if only one were left.
  navigate(RouteNames.SHEET.NETWORK_MANAGER);
  await press(Manager.SELECT_ALL_NETWORKS_SECTION_ID);
  await expectRoute(RouteNames.WALLET_VIEW);

  navigate(RouteNames.SETTINGS.NETWORKS_MANAGEMENT);
  await press(NETWORK_SELECTOR_TEST_IDS.CONTEXTUAL_NETWORK_PICKER);
  await page.getByTestId('network-cell-0x1').getByText('Ethereum').click();
  await see(/is now active/);
  // The active network changes from Base to Ethereum, while the shown ones equal the list from the
  // start.
  expect([getGlobalChainId(), shown()]).toEqual(['0x1', all]);
});

it('accepts another endpoint of the same chain, and offers the default one when that does not answer', async () => {
  await openNetworks(WITH_HOME);
  const { NetworkController, MultichainNetworkController } = Engine.context;
  navigate('AddNetwork', { chainId: '0x1' });
  await press(Form.ICON_BUTTON_RPC);
  await press(Form.ADD_RPC_BUTTON);
  // An endpoint of chain 100 is refused for Ethereum. The sheet stays open, so the same field can
  // be corrected.
  await type(Form.RPC_URL_INPUT, chainUrl(100));
  await press(Form.SHEET_SUBMIT_BUTTON);
  await see(/answers for chain 100\./);
  await type(Form.RPC_URL_INPUT, chainUrl(1));
  await type(Form.RPC_NAME_INPUT, 'My node');
  await press(Form.SHEET_SUBMIT_BUTTON);
  await expect.element(page.getByRole('radio', { name: /My node/ })).toBeChecked();
  const ethereum = stored('0x1')!;
  // The default endpoint keeps index 0 and the added one follows at index 1, where it is selected
  // at once.
  expect(NetworkController.state.selectedNetworkClientId).toBe(ethereum.rpcEndpoints[1]?.networkClientId);

  navigate(RouteNames.HOME_TABS, undefined, { pop: true });
  // Swaps the added endpoint for one that does not answer and keeps the default one, which the
  // banner is to offer. The new endpoint has no client id yet, so the id to activate is looked up
  // after the update.
  const rpcEndpoints = [ethereum.rpcEndpoints[0]!, { type: RpcEndpointType.Custom, url: DEAD_URL }];
  await NetworkController.updateNetwork('0x1', { ...ethereum, rpcEndpoints });
  await MultichainNetworkController.setActiveNetwork(NetworkController.findNetworkClientIdByChainId('0x1'));
  await see(/Still connecting to Ethereum/);
  await page.getByText(/Switch to Vornel's default/).click();
  await expect.element(page.getByTestId(NETWORK_CONNECTION_BANNER_TEST_ID)).not.toBeInTheDocument();
  expect(NetworkController.state.selectedNetworkClientId).toBe('mainnet');
});

it('changes the endpoints of the active network several times in one visit, and explains once that there can be several', async () => {
  await openNetworks(WITH_HOME);
  const { NetworkController, PreferencesController } = Engine.context;
  PreferencesController.setShowMultiRpcModal(true);
  await page.getByRole('button', { name: 'Got it' }).click();
  await expectRoute(RouteNames.WALLET_VIEW);
  expect(PreferencesController.state.showMultiRpcModal).toBe(false);

  navigate('AddNetwork', { chainId: '0x1' });
  await press(Form.ICON_BUTTON_RPC);
  // The query makes the two addresses differ, although the same local chain serves both.
  for (const name of ['First', 'Second']) {
    await press(Form.ADD_RPC_BUTTON);
    await type(Form.RPC_URL_INPUT, `${chainUrl(1)}?node=${name}`);
    await type(Form.RPC_NAME_INPUT, name);
    await press(Form.SHEET_SUBMIT_BUTTON);
    await expect.element(page.getByRole('radio', { name })).toBeChecked();
  }
  // Second moves from index 2 to index 1 when First is deleted. The store is polled because the
  // change may arrive after the click, and `slice(1)` leaves out the default endpoint.
  await page.getByRole('button', { name: 'Delete First' }).click();
  await expect
    .poll(() =>
      stored('0x1')
        ?.rpcEndpoints.slice(1)
        .map(({ name }) => name),
    )
    .toEqual(['Second']);
  // The selection must still belong to Second after its index has changed.
  expect(NetworkController.state.selectedNetworkClientId).toBe(stored('0x1')?.rpcEndpoints[1]?.networkClientId);
});

it('warns about a proposed network, reports an error, and tracks only networks that were stored', async ({
  onTestFinished,
}) => {
  const wallet = await startSignedInWallet();
  // Registered right after the start, so the wallet is stopped even if a later expectation fails.
  onTestFinished(wallet.stop);
  const tracked = vi.spyOn(analytics, 'trackEvent');
  const additions = () => tracked.mock.calls.filter(([{ name }]) => name === 'RPC Added');
  const onAccept = vi.fn();
  // Polygon is removed first, so that the sheet has something to add.
  Engine.context.NetworkController.removeNetwork('0x89');
  // The host name has a letter outside ASCII, which brings up the xn-- form, and the symbol
  // differs from the POL of the public list.
  const network = { chainId: '0x89', nickname: 'Polygon', ticker: 'FAKE', rpcUrl: 'https://pоlygon.example' } as const;
  await renderScreen(() => <AddNetworkSheet network={network} onClose={() => {}} onAccept={onAccept} />, wallet);
  await see(/leads to:\s*xn--/);
  await see(/gives POL as this chain's currency/);

  // Only the first attempt fails; the second press reaches the real method.
  vi.spyOn(Engine.context.NetworkController, 'addNetwork').mockImplementationOnce(() => {
    throw new Error('Refused');
  });
  await press(NetworkApprovalBottomSheetSelectorsIDs.APPROVE_BUTTON);
  await see(/couldn't be added/);
  expect(additions()).toEqual([]);

  await press(NetworkApprovalBottomSheetSelectorsIDs.APPROVE_BUTTON);
  await press(NetworkAddedBottomSheetSelectorsIDs.CLOSE_NETWORK_BUTTON);
  await expect.poll(() => onAccept).toHaveBeenCalledOnce();
  // The warnings do not block: FAKE is stored as proposed. Closing without switching leaves
  // Ethereum active, and the refused attempt adds no event.
  expect([stored('0x89')?.nativeCurrency, getGlobalChainId(), additions().length]).toEqual(['FAKE', '0x1', 1]);
});
