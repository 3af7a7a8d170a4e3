import { controlWorld, testWallets } from 'local-world';
import { expect, it } from 'vitest';
import { homeScreen } from '../drivers/home';
import { loginScreen } from '../drivers/login';
import { perpsScreens } from '../drivers/perps';
import { setStage } from '../support/openApp';

const wallet = testWallets.funded;
const PATIENT = { timeout: 45_000 };

it('leads from the home to a market, marks its price as old while the line is broken, and remembers the star', async () => {
  const { world, openPhone } = await setStage();
  const control = controlWorld(world.url);
  const page = await openPhone({ wallet, isLocked: true });
  page.setDefaultTimeout(PATIENT.timeout);
  const perps = perpsScreens(page);
  const readPrice = () => perps.price.innerText();
  await loginScreen(page).unlock(wallet.password);
  await homeScreen(page).press('PERPS_BUTTON');
  await expect.poll(() => perps.balance.innerText(), PATIENT).toContain('1,000');

  await perps.search('ether');
  await perps.row('ETH').click();
  await control.run('hyperliquid', 'setPrice', { coin: 'ETH', price: 2600 });
  await expect.poll(readPrice, PATIENT).toContain('2,600');
  await perps.star.click();

  await control.setScenario('hyperliquid', 'down');
  await control.run('world', 'dropSockets', { of: 'hyperliquid' });
  await perps.oldPrice.waitFor();
  await perps.toast.waitFor();
  await control.run('hyperliquid', 'setPrice', { coin: 'ETH', price: 2700 });
  await control.setScenario('hyperliquid', 'normal');
  await expect.poll(readPrice, PATIENT).toContain('2,700');
  await perps.oldPrice.waitFor({ state: 'detached' });

  await page.reload();
  await loginScreen(page).unlock(wallet.password);
  await homeScreen(page).press('PERPS_BUTTON');
  await perps.row('ETH').click();
  await expect.poll(() => perps.star.getAttribute('aria-pressed'), PATIENT).toBe('true');
});
