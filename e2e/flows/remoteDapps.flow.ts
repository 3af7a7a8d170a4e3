/*
 * Connects dapps that run outside the wallet by a WalletConnect code pasted into the scanner. The
 * first test plays the dapp in code, so it can send requests and look at the answers itself, and
 * ends the connection from the wallet. The second uses a real page in another tab and ends the
 * connection from the dapp. In both, a request stays open until the wallet's confirmation screen
 * is answered.
 */
import { connectToChain, testWallets } from 'local-world';
import { simulatedDapps } from 'local-world/dapps';
import { expect, it } from 'vitest';
import { SDKSelectorsIDs } from '~/components/UI/SDK/testIds';
import {
  ConnectedAppsSelectorsIDs as AppsIDs,
  ConnectAccountBottomSheetSelectorsIDs as ConnectIDs,
} from '~/screens/Permissions/testIds';
import { SecurityPrivacyViewSelectorsIDs as SecurityIDs } from '~/screens/Settings/testIds';
import { confirmScreen } from '../drivers/confirm';
import { homeScreen } from '../drivers/home';
import { menuScreen } from '../drivers/menu';
import { scannerScreen } from '../drivers/scanner';
import { settingsScreen } from '../drivers/settings';
import { setStage } from '../support/openApp';

const wallet = testWallets.funded;
const PATIENT = { timeout: 30_000 };
/**
 * Four hex digits repeated ten times give the 40 of an address. "as const" keeps the 0x form in
 * the type, which the chain client asks for.
 */
const MAYA = `0x${'7c4e'.repeat(10)}` as const;

it('connects a dapp on another device by its pasted code, pays it, and disconnects it in the list', async () => {
  const { world, openPhone } = await setStage();
  const page = await openPhone({ wallet });
  page.setDefaultTimeout(30_000);
  // An unknown channel gives undefined through both optional calls, and the check below turns that
  // into a clear error.
  const play = await simulatedDapps.walletconnect?.();
  const dapp = await play?.({ worldUrl: world.url });
  if (!dapp) throw new Error('There is no such channel');

  // An expired code leaves no sheet open.
  await homeScreen(page).openScanner();
  // Only the expiry is changed, to a time long past, so a refusal can be put down to it. The
  // unchanged link is used afterwards.
  await scannerScreen(page).paste(dapp.link.replace(/expiryTimestamp=\d+/, 'expiryTimestamp=1700000000'));
  const alert = page.getByRole('alertdialog');
  await expect.poll(() => alert.innerText(), PATIENT).toContain('expired');
  await alert.getByRole('button').click();
  await expect.poll(() => page.getByRole('dialog').count(), PATIENT).toBe(0);

  await homeScreen(page).openScanner();
  await scannerScreen(page).paste(dapp.link);
  const sheet = page.getByTestId(ConnectIDs.CONTAINER);
  // The name a dapp gives itself is not proof of who it is, and the sheet has to say so before the
  // user connects.
  await expect.poll(() => sheet.innerText(), PATIENT).toContain('Anyone can use this name');
  await sheet.getByTestId(ConnectIDs.CONNECT_BUTTON).click();
  // Awaited after the button is pressed, because the connection comes about through that approval.
  const { accounts, request } = await dapp.connected;
  const [from = ''] = accounts;
  expect(accounts).toHaveLength(1);

  // Not awaited here: the answer comes after the confirmation below, so waiting now would block
  // the test. The value is 10^16 wei, or 0.01 ETH.
  const paid = request({ method: 'eth_sendTransaction', params: [{ from, to: MAYA, value: '0x2386f26fc10000' }] });
  const confirm = confirmScreen(page);
  await confirm.waitFor();
  await confirm.confirm();
  expect(await paid).toMatch(/^0x/);
  const chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  // The hash can come back before the payment is in a block, so the balance is polled. An exact
  // match requires that the address held nothing before.
  await expect.poll(() => chain.getBalance({ address: MAYA }), PATIENT).toBe(10n ** 16n);

  await menuScreen(page).open();
  await menuScreen(page).choose('SETTINGS');
  await settingsScreen(page).open('SECURITY');
  await page.getByTestId(SecurityIDs.SDK_SECTION).click();
  await page.getByTestId(AppsIDs.APP).waitFor();
  // A screen reader cannot reach a button within a button.
  expect(await page.locator('button button').count()).toBe(0);
  await page.getByTestId(AppsIDs.DISCONNECT_BUTTON).click();
  // The button in the list opens a question, and this second one carries the disconnection out.
  await page.getByTestId(SDKSelectorsIDs.DISCONNECT_BUTTON).click();
  await page.getByTestId(AppsIDs.APP).waitFor({ state: 'detached' });
  // An entry missing from the list is not enough: the dapp itself must no longer get an answer. It
  // is stopped after this, since it still has to ask.
  await expect(request({ method: 'eth_chainId', params: [] })).rejects.toThrow();
  await dapp.stop();
});

it('connects the local dapp in another window, which has no wallet of its own', async () => {
  const { openPhone } = await setStage();
  const page = await openPhone({ wallet });
  page.setDefaultTimeout(30_000);
  // The new tab shares the browser context with the wallet but is a page of its own.
  const harbor = await page.context().newPage();
  // The dapp is served on the wallet's port under another host name, which makes it a separate
  // origin with separate storage.
  await harbor.goto(`http://dapp.localhost:${new URL(page.url()).port}/`);
  await harbor.getByRole('button', { name: 'WalletConnect' }).click();
  const outcome = harbor.locator('#outcome');
  await expect.poll(() => outcome.innerText(), PATIENT).toContain('wc:');

  await homeScreen(page).openScanner();
  // The code is read from the dapp's page as text and pasted, in place of a camera.
  await scannerScreen(page).paste(await outcome.locator('span').innerText());
  await page.getByTestId(ConnectIDs.CONTAINER).getByTestId(ConnectIDs.CONNECT_BUTTON).click();
  await expect.poll(() => harbor.locator('#balance').innerText(), PATIENT).toMatch(/\d ETH/);
  await harbor.getByRole('button', { name: 'Sign a message' }).click();
  await confirmScreen(page).confirm();
  // The default timeout set on the wallet's page does not reach this tab, so its waits are given
  // one.
  await outcome.getByText('Message signed and verified').waitFor(PATIENT);
  await harbor.getByRole('button', { name: 'Disconnect' }).click();
  // The button to connect returns once the dapp has let go of its session.
  await harbor.getByRole('button', { name: 'WalletConnect' }).waitFor(PATIENT);
});
