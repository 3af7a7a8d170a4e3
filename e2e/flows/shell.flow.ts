/*
 * Checks that the app's frame behaves as on a phone: going back, locking and unlocking. The steps
 * share one page, and the fingerprint switched on at the first login is what the later unlocks
 * depend on.
 */
import { testWallets } from 'local-world';
import { expect, it } from 'vitest';
import { TuzoLoaderSelectorsIDs } from '~/components/UI/TuzoLoader/testIds';
import { AccountsMenuSelectorsIDs } from '~/screens/Menu/testIds';
import { loginScreen } from '../drivers/login';
import { menuScreen } from '../drivers/menu';
import { scannerScreen } from '../drivers/scanner';
import { setStage } from '../support/openApp';
import { setPhone } from '../support/phone';

it('goes back inside one address, asks for the password after a reload, locks, and opens by fingerprint', async () => {
  const wallet = testWallets.funded;
  const { openPhone } = await setStage();
  const page = await openPhone({ wallet });
  const [login, menu, scanner] = [loginScreen(page), menuScreen(page), scannerScreen(page)];
  const walletTab = page.getByTestId(AccountsMenuSelectorsIDs.OPEN_BUTTON);
  // Going back does not shorten history.length, so an equal result at the end shows that the
  // screens added no entries of their own.
  const readHistory = async () => [page.url(), await page.title(), await page.evaluate(() => history.length)];
  const atStart = await readHistory();

  await menu.open();
  await menu.choose('SCAN_BUTTON');
  await scanner.paste(wallet.recoveryPhrase);
  await page.getByText('It holds a recovery phrase').waitFor();
  await page.goBack();
  await page.getByRole('alertdialog').waitFor({ state: 'detached' });
  await menu.choose('SCAN_BUTTON');
  await scanner.waitFor();
  await page.goBack();
  await menu.waitFor();
  await page.goBack();
  await walletTab.waitFor();
  expect(await readHistory()).toEqual(atStart);

  await page.reload();
  await login.submit('not the password');
  expect(await login.readError()).toContain('Incorrect password');
  // Must come before the unlock, since the lock further down is opened by the phone's own check
  // and not by the password.
  await login.toggleBiometrics();
  await login.unlock(wallet.password);

  await menu.open();
  await menu.lock();
  await login.askPhone();
  await menu.open();

  await setPhone(page, { appPhase: 'background' });
  // Moves the page's clock an hour ahead while the app is in the background, so that it returns
  // after a long absence.
  await page.clock.setSystemTime(Date.now() + 3_600_000);
  await setPhone(page, { appPhase: 'active', owner: 'cancels' });
  await login.waitFor();
  // The count below does not wait, so the loader has to be gone first. Otherwise a menu about to
  // appear would be missed.
  await page.getByTestId(TuzoLoaderSelectorsIDs.CONTAINER).waitFor({ state: 'detached' });
  expect(await page.getByTestId(AccountsMenuSelectorsIDs.LOCK).count()).toBe(0);
});
