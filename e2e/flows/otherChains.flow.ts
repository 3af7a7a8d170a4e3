/*
 * Checks the wallet on Solana in two ways: by a payment made in the app, and by a signature that a
 * site in the built-in browser asks for. Both tests wait for the SOL row on the home before they
 * go on, since the Solana account has to exist first. The results are confirmed outside the
 * wallet's own screens, by the local chain in one test and by the site in the other.
 */
import { testWallets } from 'local-world';
import { expect, it } from 'vitest';
import { MoxelDialogSelectorsIDs } from '~/components/UI/Moxels/testIds';
import { activityDetailsScreen, activityScreen } from '../drivers/activity';
import { browserScreen } from '../drivers/browser';
import { homeScreen } from '../drivers/home';
import { loginScreen } from '../drivers/login';
import { menuScreen } from '../drivers/menu';
import { receiveScreen } from '../drivers/receive';
import { sendAmountScreen, sendAssetScreen, sendRecipientScreen } from '../drivers/send';
import { setStage } from '../support/openApp';

/**
 * The chain is named in the CAIP-2 form, a namespace and a reference. Together with the symbol it
 * picks the asset to send.
 */
const SOLANA = 'solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp';
const PATIENT = { timeout: 60_000 };
const { funded: me, new: friend } = testWallets;

it('a wallet that knew only Ethereum gets its Solana account, pays from it, and sees the payment arrive', async () => {
  const { world, openPhone } = await setStage();
  const page = await openPhone({ wallet: me, isLocked: true });
  // Applies to each later action and wait on this page that sets no timeout of its own.
  page.setDefaultTimeout(PATIENT.timeout);
  await loginScreen(page).unlock(me.password);
  const home = homeScreen(page);
  // The phone starts locked, so this row appears after the unlock, once the app has its Solana
  // account.
  await home.row('SOL').waitFor();

  await home.press('RECEIVE_BUTTON');
  const receive = receiveScreen(page);
  await receive.openNetworks();
  await receive.chooseNetwork('Solana');
  // The expected address comes from the test wallet and not from the app, so a wrongly derived
  // account fails here. first() is needed because a locator that matches several elements would
  // throw.
  await page.getByLabel(me.solana, { exact: true }).first().waitFor();
  await receive.back();

  await home.press('SEND_BUTTON');
  await sendAssetScreen(page).choose('SOL', SOLANA);
  const amount = sendAmountScreen(page);
  await amount.type('1.5');
  await amount.proceed();
  const recipient = sendRecipientScreen(page);
  await recipient.type(friend.solana);
  await recipient.review();
  const dialog = page.getByTestId(MoxelDialogSelectorsIDs.CONTAINER);
  // One dialog has to show both the recipient and the amount before it is confirmed.
  await dialog.filter({ hasText: friend.solana }).filter({ hasText: '1.5 SOL' }).waitFor();
  await page.getByTestId(MoxelDialogSelectorsIDs.CONFIRM).click();

  await activityScreen(page).row('Sent', '-1.5 SOL').click();
  await activityDetailsScreen(page).waitFor('Confirmed');
  // The chain itself is asked, so the check does not rest on what the app says about its payment.
  const body = JSON.stringify({ jsonrpc: '2.0', id: 1, method: 'getBalance', params: [friend.solana] });
  const answer = await fetch(`${world.url}/solana`, { method: 'POST', body });
  // Balances are counted in lamports, a billion to one SOL, so 1.5 SOL is 1,500,000,000. The exact
  // match also requires that the recipient started with nothing.
  expect((await answer.json()).result.value).toBe(1_500_000_000);
});

it('a site of another chain is given the account there, and a signature that is confirmed', async () => {
  const { openPhone } = await setStage();
  const page = await openPhone({ wallet: me });
  page.setDefaultTimeout(PATIENT.timeout);
  await homeScreen(page).row('SOL').waitFor();
  await menuScreen(page).open();
  await menuScreen(page).choose('BROWSER');
  // site reaches into the page of the dapp, while connectSheet belongs to the wallet around it.
  const { site, connectSheet } = browserScreen(page);
  await site.getByRole('button', { name: 'Sign on Solana' }).click();
  // The account has to be granted first; the request to sign follows in a dialog of its own.
  await connectSheet.filter({ hasText: 'Solana' }).getByTestId('connect-button').click();
  const dialog = page.getByTestId(MoxelDialogSelectorsIDs.CONTAINER);
  await dialog.filter({ hasText: 'Welcome to Harbor' }).waitFor();
  await page.getByTestId(MoxelDialogSelectorsIDs.CONFIRM).click();
  // The site writes this outcome after checking the signature, so a signature that is merely
  // returned is not enough.
  await site.locator('#outcome').getByText('Signed on Solana and verified').waitFor();
});
