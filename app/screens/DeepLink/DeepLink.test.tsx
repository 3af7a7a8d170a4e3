import { getNativeAssetForChainId } from '@nembra/primitives';
import { foreignAssets, tokens } from 'local-world/addresses';
import { signLink } from 'local-world/links';
import { afterEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { setDeepLinkModalDisabled } from '~/actions/settings';
import { BridgeViewSelectorsIDs } from '~/components/UI/Bridge/testIds';
import { TOKEN_DETAILS_SCREENS } from '~/components/UI/TokenDetails/routes';
import { TokenOverviewSelectorsIDs } from '~/components/UI/TokenDetails/testIds';
import { CORVEL_WEBSITE_URL } from '~/constants/corvel';
import { executeDeeplinkIntent, SharedDeeplinkManager } from '~/core/DeeplinkManager';
import { Engine } from '~/core/Engine';
import { getSdkConnectV2Registry } from '~/core/SDKConnectV2';
import { BRIDGE_NAVIGATORS } from '~/navigation/BridgeNavigator';
import { RouteNames } from '~/navigation/routes';
import { SEND_SCREENS } from '~/screens/Send/routes';
import { SendAmountSelectorsIDs } from '~/screens/Send/testIds';
import { SettingsFlow } from '~/screens/Settings/routes';
import { LINKS_TABLES } from '~/tables/links';
import { expectRoute, getRouteName } from '~/test/currentRoute';
import { press, pressBack } from '~/test/gestures';
import { renderFeature } from '~/test/renderFeature';
import { watchForSecrets } from '~/test/watchForSecrets';
import { analytics } from '~/util/analytics';
import { DEEP_LINK_SHEETS } from './routes';
import { DeepLinkModalSelectorsIDs as ids } from './testIds';

const HOST = 'https://link.vornel.example';
const MAYA = '0x70997970C51812dc3A010C7d01b50e0d17dc79C8';
const { BRIDGE, SEND, SETTINGS, SETTINGS_VIEW, WALLET_VIEW } = RouteNames;

const open = (url: string, origin = 'deeplink') => {
  const parsed = SharedDeeplinkManager.parse(url, { origin });
  parsed.catch(() => undefined);
  return parsed;
};
const sheet = page.getByTestId(ids.CONTAINER);

async function start() {
  SharedDeeplinkManager.start();
  const app = await renderFeature({
    screens: {
      ...SEND_SCREENS,
      ...TOKEN_DETAILS_SCREENS,
      ...BRIDGE_NAVIGATORS,
      [SETTINGS_VIEW]: { getComponent: () => SettingsFlow },
    },
    sheets: DEEP_LINK_SHEETS,
    tables: { links: () => LINKS_TABLES },
  });
  const track = vi.spyOn(analytics, 'trackEvent');
  const getEvents = () =>
    track.mock.calls.flatMap(([{ name, properties }]) => (name === 'Deep Link Used' ? [properties] : []));
  return { ...app, getEvents };
}

afterEach(() => vi.restoreAllMocks());

it('asks before it follows a link, except for signed ones if the user has turned the question off', async () => {
  const { store, getEvents } = await start();
  store.dispatch(setDeepLinkModalDisabled(true));
  await open(signLink(`${HOST}/privacy`));
  await expectRoute(SETTINGS.SECURITY_SETTINGS);

  // Links signed by others are always shown first, and so are those opened by a web page.
  for (const [url, origin] of [
    ['vornel://send', 'deeplink'],
    [signLink(`${HOST}/send`), 'in-app-browser'],
  ] as const) {
    const parsed = open(url, origin);
    await expect.element(sheet).toHaveTextContent('a payment, for you to check first');
    await expect.element(page.getByTestId(ids.DONT_ASK_AGAIN)).not.toBeInTheDocument();
    await press(ids.NOT_NOW_BUTTON);
    await parsed;
    await expectRoute(SETTINGS.SECURITY_SETTINGS);
  }

  store.dispatch(setDeepLinkModalDisabled(false));
  const parsed = open(signLink(`${HOST}/home`));
  await press(ids.DONT_ASK_AGAIN);
  await press(ids.CONTINUE_BUTTON);
  await parsed;
  await expectRoute(WALLET_VIEW);
  expect(store.getState().settings.deepLinkModalDisabled).toBe(true);
  await expect.poll(() => getEvents()).toHaveLength(4);
  expect(getEvents().map(({ route, signature, interstitial }) => [route, signature, interstitial])).toEqual([
    ['privacy', 'valid', 'not shown'],
    ['invalid', 'missing', 'rejected'],
    ['invalid', 'valid', 'rejected'],
    ['home', 'valid', 'accepted'],
  ]);
});

it('opens only the home screen for a forged, broken or unknown link, and opens the next one', async () => {
  const leaks = watchForSecrets();
  const { getEvents } = await start();
  const secret = '5a5ec7'.repeat(10);
  const links = [
    { url: signLink(`${HOST}/send`).replace('send', 'privacy'), says: "doesn't work" },
    { url: `vornel://home?x=${'%zz'.repeat(1_000_000)}`, says: "doesn't work" },
    { url: 'javascript:alert(1)', says: "doesn't work" },
    { url: 'vornel://__proto__/constructor?__proto__[x]=1', says: "can't open this link" },
    { url: `vornel://no-such-action?symKey=${secret}`, says: "can't open this link" },
    { url: `vornel://nowhere//${secret}`, says: "can't open this link" },
    { url: `${HOST}/no-such-action/${secret}?link.vornel.example`, says: "can't open this link" },
  ];
  for (const { url, says } of links) {
    const parsed = open(url);
    await expect.element(sheet).toHaveTextContent(says);
    await press(ids.CONTINUE_BUTTON);
    await parsed;
    await expectRoute(WALLET_VIEW);
  }
  const parsed = open('vornel://privacy');
  // A repeated delivery of the same link is ignored.
  await open('vornel://privacy');
  await press(ids.CONTINUE_BUTTON);
  await parsed;
  await expectRoute(SETTINGS.SECURITY_SETTINGS);
  await expect.poll(() => getEvents()).toHaveLength(links.length + 1);
  expect(await leaks.find({ secret })).toEqual([]);
});

it('asks about the link of a new app, but not about those with which a connected app returns to the wallet', async () => {
  const { getEvents } = await start();
  // The `[id]` of the second link is none for the code that connects.
  for (const query of ['p=new', '[id]=session&p=newer']) {
    const connect = open(`vornel://connect/mwp?${query}`);
    await expect.element(sheet).toHaveTextContent('a connection to another app');
    await press(ids.NOT_NOW_BUTTON);
    await connect;
  }

  const comeBack = vi.spyOn(getSdkConnectV2Registry(), 'handleSimpleDeeplink').mockResolvedValue();
  await open('vornel://connect/mwp?id=session');
  expect(comeBack).toHaveBeenCalledWith('session');
  vi.spyOn(Engine.context.PermissionController, 'hasPermissions').mockImplementation((name) => name === 'channel');
  await open('vornel://connect?channelId=channel');
  await expect
    .poll(() => getEvents().map(({ interstitial }) => interstitial))
    .toEqual(['rejected', 'rejected', 'not shown', 'not shown']);
});

it('shows the newer of two links until it is answered', async () => {
  const { getEvents } = await start();
  // Must differ from the previous test's link, or it would be ignored as a repeated delivery.
  const first = open('vornel://privacy?first');
  await expect.element(sheet).toHaveTextContent('privacy settings');
  const second = open('vornel://send');
  await first;
  await expect.element(sheet).toHaveTextContent('a payment');
  // Something else closes the sheet, such as the screen of a slow earlier link.
  await executeDeeplinkIntent({ target: { type: 'main-stack', routeName: SETTINGS_VIEW } });
  await press(ids.CONTINUE_BUTTON);
  await second;
  await expectRoute(SEND.ASSET);
  await expect.poll(() => getEvents().map(({ interstitial }) => interstitial)).toEqual(['not shown', 'accepted']);
});

it("fills in a payment link's values, and explains in plain words what it refuses", async () => {
  await start();
  const follow = async (url: string) => {
    const parsed = open(url);
    await press(ids.CONTINUE_BUTTON);
    await parsed;
  };
  const { dollar } = tokens;
  for (const { url, amount } of [
    { url: `ethereum:${MAYA}@8453?value=2.5e17`, amount: '0.25 ETH' },
    { url: `ethereum:${dollar.address}@1/transfer?address=${MAYA}&uint256=1.5e6`, amount: '1.5 LUSD' },
    // The payment before is still open.
    { url: `ethereum:${dollar.address}@1/transfer?address=${MAYA}&uint256=2e6`, amount: '2 LUSD' },
  ]) {
    await follow(url);
    await expect.element(page.getByTestId(SendAmountSelectorsIDs.AMOUNT)).toHaveAccessibleName(amount);
    await expect.element(page.getByTestId(SendAmountSelectorsIDs.CONTAINER)).toHaveTextContent('0x70997');
  }
  for (const { url, says } of [
    { url: `ethereum:${MAYA}@100?value=1`, says: 'Gnosis' },
    { url: `ethereum:${dollar.address}/approve?address=${MAYA}&uint256=1`, says: 'more than a payment' },
    { url: `ethereum:${MAYA}/transfer?address=${dollar.address}&uint256=1`, says: 'names no token' },
    { url: 'vornel://asset?assetId[]=eip155:1/slip44:60', says: 'names no token' },
  ]) {
    const before = getRouteName();
    await follow(url);
    const alert = page.getByRole('alertdialog');
    await expect.element(alert).toHaveTextContent(says);
    await alert.getByRole('button').click();
    expect(getRouteName()).toBe(before);
  }
  const openPage = vi.spyOn(window, 'open').mockReturnValue(null);
  await follow('vornel://corvel?url=https://evil.example');
  expect(openPage.mock.calls.map(([url]) => url)).toEqual([CORVEL_WEBSITE_URL]);
  await follow(`vornel://asset?assetId=eip155:1/erc20:${dollar.address}`);
  await expectRoute('Asset');
  // News about prices also tell of tokens on chains that the wallet does not read itself.
  for (const { assetId, name } of [foreignAssets.btc, foreignAssets.solanaDollar, getNativeAssetForChainId(43114)]) {
    await follow(signLink(`${HOST}/asset?assetId=${encodeURIComponent(assetId)}`));
    await expect.element(page.getByTestId(TokenOverviewSelectorsIDs.CONTAINER)).toHaveTextContent(name);
  }

  // An owner of a chain's coins is offered a trade; an invalid chain id opens nothing.
  const before = getRouteName();
  await follow('vornel://create-account?chainId=0x1');
  expect(getRouteName()).toBe(before);
  await follow('vornel://create-account?chainId=eip155:1');
  await expectRoute(BRIDGE.BRIDGE_VIEW);
});

it('fills in the swap that is open under another screen, and opens no second one', async () => {
  await start();
  for (const amount of [1, 2]) {
    const parsed = open(`vornel://swap?from=eip155:1/slip44:60&amount=${amount}${'0'.repeat(18)}`);
    await press(ids.CONTINUE_BUTTON);
    await parsed;
    await expect.element(page.getByTestId(BridgeViewSelectorsIDs.SOURCE_AMOUNT)).toHaveTextContent(`${amount}`);
    if (amount === 1) await executeDeeplinkIntent({ target: { type: 'main-stack', routeName: SETTINGS_VIEW } });
  }
  await pressBack();
  await expectRoute(WALLET_VIEW);
});
