import { scannedSites } from 'local-world/addresses';
import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { expect, it, onTestFinished, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { setLockTime } from '~/actions/settings';
import { BuildConstants } from '~/constants/BuildConstants';
import { Authentication } from '~/core/Authentication';
import { BackgroundBridge } from '~/core/BackgroundBridge';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { ConfirmationLoader } from '~/screens/Confirmations';
import { expectRoute } from '~/test/currentRoute';
import { renderApp, renderSignedInApp, submitPassword } from '~/test/renderApp';
import { worldUrl } from '~/test/worldUrl';
import { openInBrowser } from '~/util/navigation/openInBrowser';
import {
  AccountOverviewSelectorsIDs,
  AddBookmarkViewSelectorsIDs,
  BrowserURLBarSelectorsIDs,
  BrowserViewSelectorsIDs,
  PhishingModalSelectorsIDs,
} from './testIds';

const control = controlWorld(worldUrl);
const publish = (site: string, html: string) => control.run('sites', 'publish', { site, html });
const host = page.getByTestId(BrowserURLBarSelectorsIDs.URL_DISPLAY_TEXT);
const warning = page.getByTestId(PhishingModalSelectorsIDs.DETECTION_TITLE).last();
const webView = page.getByTestId(BrowserViewSelectorsIDs.BROWSER_WEBVIEW_ID);

it('closes a phishing page that was opened before the phishing list had loaded, and a page that contains one in a frame', async () => {
  const trap = await publish(scannedSites.listed, '<title>Trap</title>');
  const around = await publish('harbor', `<title>Harbor</title><iframe src="${trap}"></iframe>`);
  await control.setScenario('phishing', 'slow');
  onTestFinished(async () => void (await control.setScenario('phishing', 'normal')));
  await renderSignedInApp();
  openInBrowser(trap);
  await expect.element(host).toHaveTextContent(new URL(trap).host);
  await expect.element(warning).toBeVisible();
  await expect.element(webView).not.toBeInTheDocument();

  openInBrowser(around);
  await expect.element(host).toHaveTextContent(new URL(around).host);
  await expect.element(warning).toBeVisible();
  await page.getByTestId(PhishingModalSelectorsIDs.BACK_TO_SAFETY_BUTTON).last().click();
  await expect.element(host).toHaveTextContent(new URL(BuildConstants.HOMEPAGE_URL).host);
});

it('resolves a link to an ENS name and opens its contents', async () => {
  const url = await publish('links', `<script>location.href = 'https://tide.eth/chart.html';</script>`);
  await renderSignedInApp();
  openInBrowser(url);
  await expect.element(host).toHaveTextContent(new URL(BuildConstants.IPNS_DEFAULT_GATEWAY_URL).host);
});

it('does not wait for an address that it refuses to load', async () => {
  const url = await publish('harbor', '<title>Harbor</title>');
  await renderSignedInApp();
  openInBrowser(url);
  await expect.element(host).toHaveTextContent(new URL(url).host);
  await host.click();
  await page.getByTestId(BrowserURLBarSelectorsIDs.URL_INPUT).fill('harbor.example:8443');
  await userEvent.keyboard('{Enter}');
  const screen = page.getByTestId(BrowserViewSelectorsIDs.BROWSER_SCREEN_ID);
  await expect.element(screen.getByRole('progressbar')).not.toBeInTheDocument();
  await expect.element(host).toHaveTextContent(new URL(url).host);
});

it('follows a link into the wallet from the visible page, but not over a confirmation, and never from a hidden page', async () => {
  const link = 'vornel://asset?assetId=eip155:1/slip44:60';
  const url = await publish('pusher', `<script>setInterval(() => { location.href = '${link}'; }, 1_200);</script>`);
  const other = await publish('harbor', '<title>Harbor</title>');
  await renderSignedInApp();
  const question = page.getByText(strings('deep_link_modal.not_now'));
  openInBrowser(url);
  const { navigation } = NavigationHolder;
  const confirmation = RouteNames.FULL_SCREEN_CONFIRMATIONS.REDESIGNED_CONFIRMATIONS;
  navigation?.navigate(confirmation, { loader: ConfirmationLoader.Transfer });
  await new Promise((resolve) => setTimeout(resolve, 3_000));
  expect(question.query()).toBeNull();
  await expectRoute(confirmation);
  navigation?.goBack();
  await expect.element(question).toBeVisible();
  await question.click();
  openInBrowser(other);
  await expect.element(host).toHaveTextContent(new URL(other).host);
  // The page may have opened the link once more just before it was left.
  await expect
    .poll(async () => {
      if (question.query()) await question.click({ timeout: 1_000 }).catch(() => undefined);
      return question.query();
    })
    .toBeNull();
  await new Promise((resolve) => setTimeout(resolve, 3_000));
  expect(question.query()).toBeNull();
});

it("limits the length of a page's title and address, and ignores messages that it did not ask for", async () => {
  const flood = `
    const tell = (payload) => ReactNativeWebView.postMessage(JSON.stringify({ type: 'DOCUMENT_URL_FOR_URL_BAR', payload }));
    for (let count = 0; count < 300; count++) tell({ requestId: count || undefined, url: location.origin + '/' + count, title: 'x' });
    history.replaceState(null, '', '/?' + 'a'.repeat(100_000));
    document.title = 'b'.repeat(100_000);`;
  const url = await publish('talker', `<script>${flood}</script>`);
  const { store } = await renderSignedInApp();
  openInBrowser(url);
  await expect.poll(() => store.getState().browser.history).toEqual([{ url, name: 'b'.repeat(200) }]);
  await page.getByTestId(BrowserViewSelectorsIDs.BOOKMARK_BUTTON).click();
  await page.getByTestId(AddBookmarkViewSelectorsIDs.CONFIRM_BUTTON).click();
  expect(JSON.stringify(store.getState().bookmarks).length).toBeLessThan(1_000);
});

it('does not connect to a page whose origin is shared with other sites', async () => {
  await renderSignedInApp();
  openInBrowser(`${BuildConstants.IPNS_DEFAULT_GATEWAY_URL}tide.eth`);
  await expect.element(page.getByText(strings('browser.shared_address'))).toBeVisible();
  expect(page.getByTestId(AccountOverviewSelectorsIDs.ACCOUNT_BUTTON).query()).toBeNull();
});

it('closes all pages when the wallet locks, and opens its tabs again after the unlock and after a restart', async () => {
  const ended = vi.spyOn(BackgroundBridge.prototype, 'onDisconnect');
  const url = await publish('harbor', '<title>Harbor</title>');
  const isThere = () => expect.element(host).toHaveTextContent(new URL(url).host);
  const isGone = async (count: number) => {
    await expect.element(webView).not.toBeInTheDocument();
    await expect.poll(() => ended.mock.calls.length).toBe(count);
  };
  const unlock = async () => {
    await expectRoute(RouteNames.ONBOARDING.LOGIN);
    await submitPassword(testWallets.funded.password);
    await expectRoute(RouteNames.WALLET_VIEW);
    openInBrowser();
    await isThere();
  };
  const app = await renderSignedInApp();
  openInBrowser(url);
  await isThere();
  app.store.dispatch(setLockTime(0));
  await Authentication.lockApp();
  await isGone(1);
  await unlock();
  await app.stop();
  await isGone(2);
  await renderApp();
  await unlock();
  await page.getByTestId(BrowserViewSelectorsIDs.TABS_BUTTON).click();
  await page.getByTestId(BrowserViewSelectorsIDs.BROWSER_CLOSE_BUTTON).click();
  await isGone(3);
});

it.each([
  ['eip155:1/slip44:60', RouteNames.BROWSER.ASSET_VIEW],
  ['javascript:alert(1)', RouteNames.BROWSER.VIEW],
])('opens the token %s over the page, if the id is valid', async (assetId, route) => {
  await renderSignedInApp();
  openInBrowser();
  await expectRoute(RouteNames.BROWSER.VIEW);
  NavigationHolder.navigation?.navigate(RouteNames.BROWSER.ASSET_LOADER, { assetId });
  await expectRoute(route);
  if (route === RouteNames.BROWSER.ASSET_VIEW) await expect.element(page.getByText('Ethereum').last()).toBeVisible();
});
