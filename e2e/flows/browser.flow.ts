/*
 * Drives the in-app browser of the wallet end to end with two dapp pages, one cooperative and one
 * hostile. The first case creates a wallet, derives its addresses from the backed-up phrase and
 * compares what the dapp shows, and what the chain holds, with them as the user pays, changes
 * account, reloads and disconnects. The second places the hostile page in a frame, then in its own
 * tab, then behind another tab, and checks that it ends up with nothing. The steps of a case build
 * on each other, since the page state, the connection and the open tabs carry over.
 */
import { connectToChain, payOnEthereum, testWallets } from 'local-world';
import type { Page } from 'playwright-core';
import { getAddress, parseEther } from 'viem';
import { mnemonicToAccount } from 'viem/accounts';
import { expect, it } from 'vitest';
import { accountsScreen } from '../drivers/accounts';
import { activityScreen } from '../drivers/activity';
import { browserScreen } from '../drivers/browser';
import { confirmScreen } from '../drivers/confirm';
import { homeScreen } from '../drivers/home';
import { menuScreen } from '../drivers/menu';
import { setStage } from '../support/openApp';
import { arriveHome, backUpWallet, createWallet } from '../support/setUpWallet';

const PATIENT = { timeout: 60_000 };
/**
 * Forty hex digits make a 20-byte address, and getAddress gives it its checksum casing. Its
 * balance is read after the dapp's payment.
 */
const FRIEND = getAddress(`0x${'7c4e'.repeat(10)}`);
/**
 * Keeps 0x with four digits, an ellipsis and the last four digits, so a 42-character address
 * becomes 11 characters, the form in which the dapp shows an account.
 */
const shorten = (text: string) => `${text.slice(0, 6)}…${text.slice(-4)}`;

async function openBrowser(page: Page): Promise<void> {
  await menuScreen(page).open();
  await menuScreen(page).choose('BROWSER');
}

it('takes a new wallet to a dapp: it connects, signs, pays, follows the user, and loses the wallet again', async () => {
  const { world, openPhone } = await setStage();
  const chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  const page = await openPhone();
  page.setDefaultTimeout(PATIENT.timeout);
  const [browser, confirm, accounts] = [browserScreen(page), confirmScreen(page), accountsScreen(page)];
  const { site } = browser;
  // Looks inside the outcome element only, so the same words on a button or elsewhere in the dapp
  // cannot satisfy the wait.
  const says = (text: string) => site.locator('#outcome').getByText(text).waitFor();
  const press = (name: string) => site.getByRole('button', { name, exact: true }).click();
  // Polls, because the dapp changes these fields some time after the wallet's action, and compares
  // the whole text rather than a part of it.
  const shows = (what: 'account' | 'network', text: string) =>
    expect.poll(() => site.locator(`#${what}`).innerText(), PATIENT).toBe(text);

  await createWallet(page, { password: 'otter plinth marzipan' });
  const phrase = await backUpWallet(page);
  await arriveHome(page);
  // The expected addresses come from the phrase through viem, independently of what the wallet
  // displays, so a wrong derivation in the wallet would show up as a mismatch.
  const [first, second] = [0, 1].map((addressIndex) => mnemonicToAccount(phrase, { addressIndex }).address) as [
    string,
    string,
  ];
  // A new wallet owns nothing, and the payments below need both their amount and the network fee.
  await payOnEthereum({ worldUrl: world.url, address: getAddress(first) });
  await accounts.open();
  await accounts.add();
  // The dapp is expected to show the first address, so Account 1 has to be the selected one before
  // the connection is made.
  await accounts.select('Account 1');

  await openBrowser(page);
  await press('Connect');
  // Account 2 appears in the dapp later without a second connection, which is why the connection
  // is made for more than the selected account.
  await browser.connectAll();
  await says('Connected to Lumarin');
  await shows('account', shorten(first));
  await press('Sign a message');
  await confirm.confirm();
  await says('Message signed and verified');
  await press('Pay');
  await expect.poll(confirm.readAmount, PATIENT).toBe('0.01 ETH');
  await confirm.confirm();
  await says('Paid 0.01 ETH');
  // Read once and without polling, because the dapp has already reported the payment. The exact
  // match also relies on the address having held nothing before.
  expect(await chain.getBalance({ address: FRIEND })).toBe(parseEther('0.01'));

  await press('Send a batch');
  await confirm.confirm();
  await says('Sent two payments at once');

  // The page keeps its state while the user is on another tab, and is notified of changes.
  await browser.close();
  await activityScreen(page).open();
  await activityScreen(page).row('Sent', '-0.01 ETH').waitFor();
  await homeScreen(page).open();
  await accounts.open();
  await accounts.select('Account 2');
  await openBrowser(page);
  // The outcome from before the tab change is still there, which shows that the page was kept and
  // not loaded anew.
  await says('Sent two payments at once');
  await shows('account', shorten(second));
  await press('Switch network');
  await shows('network', 'Arbitrum');

  await browser.press('RELOAD_BUTTON');
  // Waits for the old outcome to go. Without this the next checks could still read the page from
  // before the reload. After it, the second account shows that the connection outlives a reload.
  await site.locator('#outcome').getByText('Sent').waitFor({ state: 'detached' });
  await shows('account', shorten(second));
  await press('Sign a message');
  await confirm.confirm();
  await says('Message signed and verified');
  await browser.disconnect();
  await shows('account', 'Not connected');
});

it('gives a hostile page nothing: in a frame, in another tab, or when it goes while it asks', async () => {
  const { openPhone } = await setStage();
  const page = await openPhone({ wallet: testWallets.funded });
  // The dapp hosts are served on the same port as the app, so the port is taken from the app's own
  // URL.
  const { port } = new URL(page.url());
  const browser = browserScreen(page);
  const { site, connectSheet } = browser;
  const harbor = `dapp.localhost:${port}`;
  /** The hostile page as the tab's main page, not inside a frame. */
  const trap = () =>
    page.frames().find((frame) => frame.url().includes('hostile') && frame.parentFrame() === page.mainFrame())!;

  await openBrowser(page);
  await site.getByRole('button', { name: 'Connect', exact: true }).click();
  await connectSheet.getByTestId('connect-button').click();
  await site.locator('#outcome').getByText('Connected').waitFor();

  // First, the hostile page in a frame of the connected page.
  await browser.visit(`${harbor}/guests`);
  const guest = site.frameLocator('iframe');
  await expect.poll(() => guest.locator('#state').innerText()).toBe('There is no wallet here');
  // Nothing signals that a request was not answered, so a fixed pause gives a late answer time to
  // arrive before the loot is checked for being empty.
  await page.waitForTimeout(3_000);
  expect(await guest.locator('#loot').innerText()).toBe('');
  // The address bar keeps naming the outer page, whatever is loaded in the frame.
  expect(await browser.host.innerText()).toBe(harbor);

  // In its own tab the page may ask, and the sheet names its host. The sheet closes if the page is left before the
  // answer.
  await browser.press('NEW_TAB_BUTTON');
  await browser.visit(`hostile.${harbor}`);
  await page.getByRole('heading', { name: 'hostile.dapp.localhost' }).waitFor();
  // The hostile page navigates itself away while its request is still open, so the sheet has to
  // close without an answer from the user.
  await trap().evaluate((url) => location.assign(url), `http://${harbor}/lantern`);
  await connectSheet.waitFor({ state: 'detached' });
  // Waiting for the detached state passes at once if the text is absent. It shows that the page
  // which came next did not receive a signature.
  await site.getByText('Message signed').waitFor({ state: 'detached' });
  await expect.poll(() => browser.host.innerText()).toBe(harbor);

  // While another tab is selected, its request fails and no sheet opens.
  await browser.visit(`hostile.${harbor}`);
  // Dismisses the sheet of the newly opened hostile page, so that the tab can be changed.
  await page.getByTestId('cancel-button').click();
  await browser.chooseTab('Guests');
  await expect
    .poll(() => trap().locator('#state').textContent(), { timeout: 15_000 })
    .toContain('Only the tab that is open');
  // count does not wait, so it comes after the poll that has seen the request refused.
  expect(await connectSheet.count()).toBe(0);
  expect(await trap().locator('#loot').textContent()).toBe('');
});
