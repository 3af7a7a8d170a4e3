import { scannedSites } from 'local-world/addresses';
import { controlWorld } from 'local-world/control';
import { expect, it, onTestFinished } from 'vitest';
import { page } from 'vitest/browser';
import { BuildConstants } from '~/constants/BuildConstants';
import { strings } from '~/locales/i18n';
import { renderSignedInApp } from '~/test/renderApp';
import { worldUrl } from '~/test/worldUrl';
import { openInBrowser } from '~/util/navigation/openInBrowser';
import {
  AccountOverviewSelectorsIDs,
  BrowserURLBarSelectorsIDs,
  BrowserViewSelectorsIDs,
  PhishingModalSelectorsIDs,
} from './testIds';

const control = controlWorld(worldUrl);
const publish = (site: string, html: string) => control.run('sites', 'publish', { site, html });
const host = page.getByTestId(BrowserURLBarSelectorsIDs.URL_DISPLAY_TEXT);
const warning = page.getByTestId(PhishingModalSelectorsIDs.DETECTION_TITLE).last();
const webView = page.getByTestId(BrowserViewSelectorsIDs.BROWSER_WEBVIEW_ID);

it('ends a trap that was open before the list of traps came, and a page that holds one', async () => {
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

it('shows the wallet to no page that shares its address with strangers', async () => {
  await renderSignedInApp();
  openInBrowser(`${BuildConstants.IPNS_DEFAULT_GATEWAY_URL}tide.eth`);
  await expect.element(page.getByText(strings('browser.shared_address'))).toBeVisible();
  expect(page.getByTestId(AccountOverviewSelectorsIDs.ACCOUNT_BUTTON).query()).toBeNull();
});
