import { controlWorld, testWallets } from 'local-world';
import { expect, it } from 'vitest';
import { TransactionPayComponentIDs } from '~/components/UI/TransactionPay/testIds';
import { confirmScreen } from '../drivers/confirm';
import { loginScreen } from '../drivers/login';
import { moneyScreens } from '../drivers/money';
import { perpsScreens } from '../drivers/perps';
import { setStage } from '../support/openApp';

const PATIENT = { timeout: 60_000 };

it('puts a first deposit to work, which the phrase alone brings to another phone', async () => {
  const { world, openPhone } = await setStage();
  const wallet = testWallets.funded;
  const page = await openPhone({ wallet });
  page.setDefaultTimeout(PATIENT.timeout);
  const money = moneyScreens(page);
  await expect.poll(money.readCard, PATIENT).toBe('$0.00');
  await money.getStarted();
  await perpsScreens(page).enterAmount('50');
  await confirmScreen(page).confirm();
  await money.greeting.waitFor();
  await money.leaveGreeting();
  await expect.poll(money.readBalance, PATIENT).toBe('$50.00');
  await expect.poll(() => money.rows.first().innerText(), PATIENT).toMatch(/Deposit[\s\S]*\+50\.00 kUSD/);

  // The app is closed while it prepares the account for such payments, and continues at the next visit.
  await page.reload();
  await loginScreen(page).unlock(wallet.password);
  await money.open();

  // The account has no coins for network fees, but can still pay for perps.
  await money.transferTo('PERPS_ACCOUNT_OPTION');
  await page.getByTestId(TransactionPayComponentIDs.PAY_WITH_ROW).getByText('Money account').waitFor();
  await perpsScreens(page).enterAmount('20');
  await confirmScreen(page).confirm();
  await expect.poll(money.readBalance, PATIENT).toMatch(/^\$29\.9/);
  await expect.poll(() => money.rows.first().innerText(), PATIENT).toMatch(/Perps[\s\S]*-20/);

  // The page that has asked for the recipient closes with the payment.
  await money.sendTo(testWallets.manyAccounts.addresses[0]);
  await perpsScreens(page).enterAmount('5');
  await confirmScreen(page).confirm();
  await money.recipientScreen.waitFor({ state: 'detached' });
  await expect.poll(money.readBalance, PATIENT).toMatch(/^\$24\.9/);

  await controlWorld(world.url).run('money-account', 'changeRate', { percent: 10 });
  const other = await openPhone({ wallet });
  await expect.poll(moneyScreens(other).readCard, PATIENT).toMatch(/^\$27\.[34]/);
});
