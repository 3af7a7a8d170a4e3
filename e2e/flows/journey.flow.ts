/*
 * Plays one long story on two phones that share a world: a new wallet is created, backed up,
 * funded, and pays a friend who was invited by it. It then goes through locking, a second phrase,
 * an added network, an outage and a spell offline, and ends with a reset and a return from the
 * phrase. Each part builds on the balances left by the one before, so a changed amount early on
 * has to be carried through to the end. Amounts are read from the screens, and the friend's
 * receipts also from the chain itself.
 */
import { connectToChain, controlWorld, payOnEthereum, testWallets, tokens, VORN_ROOT_WALLET } from 'local-world';
import type { Page } from 'playwright-core';
import { type Address, erc20Abi, getAddress, parseEther } from 'viem';
import { mnemonicToAccount } from 'viem/accounts';
import { expect, it } from 'vitest';
import { strings } from '~/locales/i18n';
import { accountsScreen } from '../drivers/accounts';
import { activityDetailsScreen, activityScreen } from '../drivers/activity';
import { backupScreens } from '../drivers/backup';
import { confirmScreen } from '../drivers/confirm';
import { homeScreen } from '../drivers/home';
import { loginScreen } from '../drivers/login';
import { menuScreen } from '../drivers/menu';
import { networkForm, networkManager } from '../drivers/networks';
import { metricsScreen, successScreen } from '../drivers/onboardingEnd';
import { receiveScreen } from '../drivers/receive';
import { tokenScreen } from '../drivers/token';
import { setStage } from '../support/openApp';
import { preparePayment } from '../support/pay';
import { readPhoneFile } from '../support/phone';
import { arriveHome, backUpWallet, createWallet, importWallet } from '../support/setUpWallet';

const PASSWORD = 'otter plinth marzipan';
/**
 * Serves as the friend's password, as the wrong one for the first phone, and later as the right
 * one after the reset.
 */
const NEW_PASSWORD = 'heron trellis nougat';
/** The wallet looks for new balances twice a minute. */
const PATIENT = { timeout: 75_000 };

/** Reads the address from the QR code that an empty home leads to. */
async function readOwnAddress(page: Page, { isBackedUp = true } = {}): Promise<Address> {
  // The way in is a button of the empty home, so this works only before the wallet shows any
  // money.
  const receive = receiveScreen(page);
  await homeScreen(page)
    .emptyState.getByRole('button', { name: strings('homepage.actions.receive') })
    .click();
  if (!isBackedUp) await receive.putOffBackup();
  // getAddress throws on anything that is no address and gives the checksummed form, so results
  // can be compared as plain strings.
  const address = getAddress(await receive.readCode());
  await receive.back();
  return address;
}

it('takes a new wallet from its first coins, through a payment to a friend, to its return from the phrase', async () => {
  const { world, openPhone } = await setStage();
  const chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  const crashes: Error[] = [];
  const [page, friendsPage] = [await openPhone(), await openPhone({ colorScheme: 'dark' })];
  for (const phone of [page, friendsPage]) {
    // This covers two rounds of the balance search, so the waits below need no timeout of their
    // own.
    phone.setDefaultTimeout(PATIENT.timeout);
    // Errors are gathered here and checked in the last line, since a throw inside a listener would
    // not fail the test at a useful place.
    phone.on('pageerror', (error) => crashes.push(error));
  }
  const [home, activity, details] = [homeScreen(page), activityScreen(page), activityDetailsScreen(page)];
  const [login, menu, accounts] = [loginScreen(page), menuScreen(page), accountsScreen(page)];
  const [confirm, networks] = [confirmScreen(page), networkManager(page)];
  // The exact match matters: without it, a row with "0.5 ETH" would also pass for "5 ETH".
  const holds = (symbol: string, amount: string, phone = page) =>
    homeScreen(phone).row(symbol).getByText(`${amount} ${symbol}`, { exact: true }).waitFor();

  // The VORN chain starts with the first question to it, which may take longer than the app waits.
  await fetch(`${world.url}/vorn/api/v1/public/config`);
  await createWallet(page, { password: PASSWORD, inviter: VORN_ROOT_WALLET });
  const phrase = await backUpWallet(page);
  await metricsScreen(page).decline();
  expect(await successScreen(page).readReferralSummary()).toContain(VORN_ROOT_WALLET.slice(-4));
  await successScreen(page).finish();
  const me = await readOwnAddress(page);
  // Deriving the address from the phrase that was written down proves that the backup belongs to
  // this very wallet.
  expect(me).toBe(mnemonicToAccount(phrase).address);
  await payOnEthereum({ worldUrl: world.url, address: me });

  // Meanwhile the friend creates a wallet, with this one as inviter.
  await createWallet(friendsPage, { password: NEW_PASSWORD, inviter: me });
  await backupScreens(friendsPage).skip();
  await arriveHome(friendsPage);
  // The first reading has to put off the backup reminder. The second one leaves that step out, and
  // would get stuck if the reminder came again.
  const friend = await readOwnAddress(friendsPage, { isBackedUp: false });
  // The reminder comes once.
  expect(await readOwnAddress(friendsPage)).toBe(friend);

  // The wallet finds the tokens by itself.
  await holds('ETH', '5');
  await holds('LUSD', '1,000');
  // At one dollar for each LUSD, the 5 ETH make up the other $12,500, which is $2,500 for one.
  await expect.poll(() => home.total.innerText(), PATIENT).toBe('$13,500.00');
  await home.row('LUSD').click();
  await tokenScreen(page).balance.getByText('1,000').first().waitFor();
  await tokenScreen(page).back();

  for (const [symbol, amount] of [
    ['ETH', '0.5'],
    ['LUSD', '120'],
  ] as const) {
    // One payment is seen in the activity before the next is prepared, so the two never wait for
    // confirmation together.
    await preparePayment(page, { symbol, amount, to: friend });
    await expect.poll(confirm.readAmount, PATIENT).toBe(`${amount} ${symbol}`);
    await confirm.confirm();
    await activity.row('Sent', `-${amount} ${symbol}`).waitFor();
  }
  const dollars = { address: tokens.dollar.address, abi: erc20Abi, functionName: 'balanceOf' } as const;
  expect(await chain.getBalance({ address: friend })).toBe(parseEther('0.5'));
  // 120 LUSD with six decimals are 120_000_000 units.
  expect(await chain.readContract({ ...dollars, args: [friend] })).toBe(120_000_000n);
  await activity.row('Received', '+5 ETH').waitFor();
  await activity.row('+1,000 LUSD').waitFor();
  // Two payments received and two sent make four rows. A fifth would mean that one of them is
  // listed twice.
  expect(await activity.rows.count()).toBe(4);
  await activity.row('Sent', '-120 LUSD').click();
  await details.waitFor('Confirmed');
  await details.back();
  await home.open();
  // 1,000 LUSD less the 120 sent leave 880. The network fee is paid in ETH and does not touch this
  // amount.
  await holds('LUSD', '880');

  const friendsActivity = activityScreen(friendsPage);
  await friendsActivity.open();
  await friendsActivity.row('Received', '+0.5 ETH', me.slice(-4)).waitFor();
  await friendsActivity.row('Received', '+120 LUSD', me.slice(-4)).click();
  await activityDetailsScreen(friendsPage).waitFor('Confirmed');
  await activityDetailsScreen(friendsPage).back();
  await homeScreen(friendsPage).open();

  await menu.open();
  await menu.lock();
  await login.submit(NEW_PASSWORD);
  expect(await login.readError()).toContain('Incorrect password');
  await login.unlock(PASSWORD);
  await holds('LUSD', '880');

  await accounts.open();
  await accounts.add();
  await accounts.rename('Account 2', 'Savings for the house by a lake');
  await accounts.importPhrase(testWallets.funded.recoveryPhrase);
  // This amount belongs to the imported wallet, so seeing it shows that the import has also
  // switched the account.
  await holds('LUSD', '2,500');
  await page.getByRole('button', { name: 'Account 1, Wallet 2' }).waitFor();

  await networks.open();
  await networks.choose('Base');
  // The LUSD is held on Ethereum, so its row has to go once the home is limited to Base.
  await home.row('LUSD').waitFor({ state: 'detached' });
  await home.row('ETH').getByText('100 ETH · Base', { exact: true }).waitFor();
  await networks.open();
  await networks.openForm();
  await networkForm(page).add({ name: 'Harbour', rpcUrl: `${world.url}/chains/777`, chainId: '777', symbol: 'HRB' });
  await holds('HRB', '100');
  await home.scope.getByText('Tokens only on Harbour').waitFor();

  // A reload gives the app no time to write, as leaving it on a phone does.
  await expect.poll(() => readPhoneFile(page, 'persist-NetworkController'), PATIENT).toContain('Harbour');
  // The file names chains in hexadecimal: 0x309 is 3 × 256 + 9, the 777 of Harbour. Both files
  // must be written, or the reload could forget the network or that it was switched on.
  await expect
    .poll(() => readPhoneFile(page, 'persist-NetworkEnablementController'), PATIENT)
    .toContain('"0x309":true');
  const control = controlWorld(world.url);
  await control.setChainScenario({ network: '777', scenario: 'down' });
  await page.reload();
  await login.unlock(PASSWORD);
  await home.networkTrouble.getByText('Harbour').first().waitFor();
  // Trouble on a single added network gets its own notice and must not raise the general caveat.
  // The wait above ensures that the app has noticed the outage before this count.
  expect(await home.caveat.count()).toBe(0);
  await control.setChainScenario({ network: '777', scenario: 'normal' });
  await home.networkTrouble.waitFor({ state: 'detached' });
  await holds('HRB', '100');

  await networks.open();
  await networks.chooseAllPopular();
  // The money on the network Harbour is left out of the total, and must not seem to be lost.
  await home.scope.getByText(/^Tokens only on \d+ networks$/).waitFor();
  await accounts.open();
  await accounts.row('Savings for the house by a lake').waitFor();
  await accounts.balances.getByText('$0.00').waitFor();
  await accounts.select('Account 1');
  // Both wallets have an "Account 1". The 880 tells that it is the first wallet's, as the imported
  // one holds 2,500.
  await holds('LUSD', '880');

  // A payment that arrives while the phone is offline is shown once it is online again.
  await page.context().setOffline(true);
  await page.getByRole('button', { name: strings('offline_mode.go_on') }).click();
  await home.caveat.waitFor();
  // The friend's phone is still online, and needs this ETH for the fee of the payment back.
  await holds('ETH', '0.5', friendsPage);
  await preparePayment(friendsPage, { symbol: 'LUSD', amount: '20', to: me });
  await confirmScreen(friendsPage).confirm();
  await friendsActivity.row('Sent', '-20 LUSD').waitFor();
  // The payment is on the chain by now, but the offline phone has to go on showing its last known
  // amount.
  await holds('LUSD', '880');
  await page.context().setOffline(false);
  // The 880 from before and the 20 from the friend.
  await holds('LUSD', '900');
  await home.caveat.waitFor({ state: 'detached' });

  await menu.open();
  await menu.lock();
  await login.resetWallet();
  // The reset wallet returns with a different password, so that the check after the reload can
  // tell that the old one no longer opens it.
  await importWallet(page, { recoveryPhrase: phrase, password: NEW_PASSWORD });
  await holds('LUSD', '900');
  await activity.open();
  await activity.row('Sent', '-0.5 ETH').waitFor();
  await activity.row('Received', '+20 LUSD').waitFor();
  await page.reload();
  await login.submit(PASSWORD);
  expect(await login.readError()).toContain('Incorrect password');
  await login.unlock(NEW_PASSWORD);
  await accounts.open();
  await accounts.row('Account 1').waitFor();
  // The second phrase was erased with the wallet.
  expect(await accounts.row('Account 1').count()).toBe(1);
  // Comparing with an empty list, rather than its length, prints the errors of either phone when
  // this fails.
  expect(crashes).toEqual([]);
}, 480_000);
