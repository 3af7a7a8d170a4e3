/*
 * Steers the app through a command queue beside its screens: commands go in to import a phrase and
 * set a price, and the app's state comes back out. The phone must be opened with the queue's port,
 * and each command is sent once the screen that it concerns is open.
 */
import { testWallets } from 'local-world';
import { expect, it } from 'vitest';
import { ImportFromSeedSelectorsIDs, ImportPasswordStepIDs } from '~/screens/Onboarding/testIds';
import { choosePasswordScreen } from '../drivers/choosePassword';
import { homeScreen } from '../drivers/home';
import { landingScreen } from '../drivers/landing';
import { metricsScreen, successScreen } from '../drivers/onboardingEnd';
import { perpsScreens } from '../drivers/perps';
import { setStage } from '../support/openApp';
import { startCommandQueue } from '../support/startCommandQueue';

const password = 'otter plinth marzipan';
const PATIENT = { timeout: 45_000 };

it('is steered from outside: hands over a phrase, moves a price, and tells all that the app holds', async () => {
  const { openPhone } = await setStage();
  const queue = await startCommandQueue();
  const page = await openPhone({ commandQueuePort: queue.port });
  page.setDefaultTimeout(PATIENT.timeout);
  await landingScreen(page).import();
  await page.getByTestId(ImportFromSeedSelectorsIDs.IMPORT_FROM_EXTENSION_LINK_ID).click();
  const { recoveryPhrase: mnemonic, addresses } = testWallets.funded;
  // Stands in for a scan of the extension's code. The wallet name travels with the phrase and is
  // looked for in the state at the end.
  queue.send({ type: 'apply-qr-sync-sync-ready', args: { mnemonic, walletName: 'Travel' } });
  await choosePasswordScreen(page, ImportPasswordStepIDs).fill(password);
  await choosePasswordScreen(page, ImportPasswordStepIDs).submit();
  await metricsScreen(page).decline();
  await successScreen(page).finish();

  await homeScreen(page).press('PERPS_BUTTON');
  const perps = perpsScreens(page);
  await expect.poll(() => perps.balance.innerText(), PATIENT).toContain('10,000');
  await perps.row('BTC').click();
  queue.send({ type: 'push-price', args: { symbol: 'BTC', price: 46_150 } });
  // The pushed number 46150 is shown with a thousands separator.
  await expect.poll(() => perps.price.innerText(), PATIENT).toContain('46,150');

  const { redux, engine } = await queue.readState();
  // The engine's state is returned apart from redux and must not appear in both.
  expect(redux).not.toHaveProperty('engine');
  expect(engine.KeyringController).toHaveProperty('vault');
  expect(JSON.stringify(engine.AccountTreeController)).toContain('Travel');
  // Both sides are put in lower case, because the same address can be written with or without
  // checksum capitals.
  expect(JSON.stringify(engine.AccountsController).toLowerCase()).toContain(addresses[0].toLowerCase());
});
