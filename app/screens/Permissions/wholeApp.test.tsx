import { InpageBridgeWeb3, type ProviderMessage } from '@nembra/page-provider';
import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { createRef } from 'react';
import { expect, it, onTestFinished } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { setLockTime } from '~/actions/settings';
import { ConnectedAccountsSelectorsIDs as Connected } from '~/components/UI/PermissionsSummary/testIds';
import { Authentication } from '~/core/Authentication';
import { BackgroundBridge } from '~/core/BackgroundBridge';
import { getRpcMethodMiddleware } from '~/core/RPCMethods';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { WebView, type WebViewHandle } from '~/platform/web-view';
import { expectRoute } from '~/test/currentRoute';
import { renderSignedInApp, submitPassword } from '~/test/renderApp';
import { worldUrl } from '~/test/worldUrl';
import { createAccountPermissionsNavDetails } from '.';
import { ConnectAccountBottomSheetSelectorsIDs as IDs } from './testIds';

const byId = (testId: string) => page.getByTestId(testId);
const gone = (testId: string) => expect.element(byId(testId)).not.toBeInTheDocument();
const heading = (name: string) => page.getByRole('heading', { name });

/** Publishes a test page and opens it in a web view beside the app, like a browser tab. */
async function openSite(site: string) {
  const url = await controlWorld(worldUrl).run('sites', 'publish', { site, html: `<title>${site}</title>` });
  const { origin, hostname } = new URL(url);
  const view = createRef<WebViewHandle>();
  const answers = new Map<string, (answer: unknown) => void>();
  const heard: [event: string, value: unknown][] = [];
  const text = (current: string) => ({ current });
  const bridge = new BackgroundBridge({
    url,
    webview: { injectScript: (script, target) => view.current?.injectScript(script, target) },
    getRpcMethodMiddleware: ({ getProviderState }) =>
      getRpcMethodMiddleware({
        hostname: origin,
        getProviderState,
        url: text(url),
        title: text(site),
        icon: text(''),
        analytics: {},
      }),
  });
  onTestFinished(() => bridge.onDisconnect());
  function hear(data: string): void {
    const message = JSON.parse(data);
    if (message.event) heard.push([message.event, message.value]);
    else if (message.answerTo) answers.get(message.answerTo)?.(message.value);
    else bridge.onMessage(message as ProviderMessage);
  }
  const loaded = new Promise<void>((resolve) => {
    void render(
      <WebView
        ref={view}
        source={{ url }}
        injectedScript={InpageBridgeWeb3}
        onMessage={({ data }) => hear(data)}
        onLoadEnd={() => resolve()}
        style={{ height: 20 }}
      />,
    );
  });
  await loaded;
  const run = (script: string) =>
    view.current?.injectScript(
      `(function () { const say = (what) => ReactNativeWebView.postMessage(JSON.stringify(what)); ${script} })();`,
      origin,
    );
  run(`for (const event of ['accountsChanged', 'chainChanged']) ethereum.on(event, (value) => say({ event, value }));`);

  /** Resolves to the answer of the page's own provider, or to its error code. */
  function ask(method: string, params: unknown[] = []): Promise<unknown> {
    const id = `${site}-${answers.size}`;
    const answer = new Promise((resolve) => answers.set(id, resolve));
    run(
      `ethereum.request(${JSON.stringify({ method, params })}).then((value) => value, (error) => error.code)
        .then((value) => say({ answerTo: '${id}', value }));`,
    );
    return answer;
  }
  return { origin, hostname, bridge, heard, ask };
}

it('gives a page what the user has selected, over any screen, and revokes it', async () => {
  await renderSignedInApp();
  NavigationHolder.navigation?.navigate(RouteNames.SETTINGS_VIEW);
  await expectRoute(RouteNames.SETTINGS.ROOT);
  const harbor = await openSite('harbor');
  expect(await harbor.ask('eth_accounts')).toEqual([]);

  const connecting = harbor.ask('eth_requestAccounts');
  await expect.element(heading(harbor.hostname)).toBeVisible();
  await byId(IDs.CONNECT_BUTTON).click();
  expect(await connecting).toEqual([testWallets.funded.addresses[0]]);
  await gone(IDs.CONTAINER);
  await expectRoute(RouteNames.SETTINGS.ROOT);

  const details = createAccountPermissionsNavDetails({ hostInfo: { metadata: { origin: harbor.origin } } });
  NavigationHolder.navigation?.navigate(...details);
  await byId(Connected.DISCONNECT_ALL_BUTTON).click();
  await byId(Connected.DISCONNECT).click();
  await expect.poll(() => harbor.heard.at(-1)).toEqual(['accountsChanged', []]);
  expect(await harbor.ask('eth_accounts')).toEqual([]);
});

it('shows simultaneous requests of two pages one after the other, and withdraws those of a closed page', async () => {
  await renderSignedInApp();
  const [first, second] = [await openSite('first'), await openSite('second')];
  void first.ask('eth_requestAccounts');
  await expect.element(heading(first.hostname)).toBeVisible();
  const connecting = second.ask('eth_requestAccounts');
  first.bridge.onDisconnect();
  await expect.element(heading(second.hostname)).toBeVisible();
  await byId(IDs.CONNECT_BUTTON).click();
  expect(await connecting).toHaveLength(1);
  await gone(IDs.CONTAINER);
});

it('never opens over the lock screen, and blocks a page that keeps asking', async () => {
  const { store } = await renderSignedInApp();
  const [harbor, other] = [await openSite('harbor'), await openSite('other')];
  store.dispatch(setLockTime(0));
  await Authentication.lockApp();
  await expectRoute(RouteNames.ONBOARDING.LOGIN);
  const waiting = harbor.ask('eth_requestAccounts');
  await new Promise((resolve) => setTimeout(resolve, 500));
  await expectRoute(RouteNames.ONBOARDING.LOGIN);
  await gone(IDs.CONTAINER);
  await submitPassword(testWallets.funded.password);
  await expect.element(heading(harbor.hostname)).toBeVisible();
  await byId(IDs.CANCEL_BUTTON).click();
  expect(await waiting).toBe(4001);
  await gone(IDs.CONTAINER);

  for (let count = 0; count < 2; count++) {
    const again = harbor.ask('eth_requestAccounts');
    await expect.element(heading(harbor.hostname)).toBeVisible();
    await byId(IDs.CANCEL_BUTTON).click();
    expect(await again).toBe(4001);
    await gone(IDs.CONTAINER);
  }
  await page.getByRole('button', { name: 'Block for a minute' }).click();
  await page.getByRole('button', { name: 'Got it' }).click();
  expect(await harbor.ask('eth_requestAccounts')).toBe(-32005);
  void other.ask('eth_requestAccounts');
  await expect.element(heading(other.hostname)).toBeVisible();
});
