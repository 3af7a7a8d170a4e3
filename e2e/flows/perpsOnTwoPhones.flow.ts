/*
 * Lets two phones with the same wallet place the same trade, and checks that it goes through once
 * unless the user presses again. The exchange's own record of the position size decides each step,
 * while the warning in the app tells which phone was held back. The sizes run from 0.1 to 0.2 ETH,
 * back to 0.1 and then to 0.05, and each step relies on the one before.
 */
import { controlWorld, testWallets } from 'local-world';
import { expect, it } from 'vitest';
import { strings } from '~/locales/i18n';
import { homeScreen } from '../drivers/home';
import { perpsScreens } from '../drivers/perps';
import { setStage } from '../support/openApp';

const wallet = testWallets.funded;
const PATIENT = { timeout: 45_000 };

it('trades once when two phones with one phrase confirm the same, and again when the user insists', async () => {
  const { world, openPhone } = await setStage();
  const readSize = async (): Promise<string> => {
    const body = JSON.stringify({ type: 'clearinghouseState', user: wallet.addresses[0] });
    const answer = await fetch(`${world.url}/hyperliquid/mainnet/info`, { method: 'POST', body });
    // With no open position this gives undefined, so a comparison fails or is polled again instead
    // of throwing.
    return (await answer.json()).assetPositions[0]?.position.szi;
  };
  // A fixed price makes the sizes exact: $250 at $2,500 is 0.1 ETH.
  await controlWorld(world.url).run('hyperliquid', 'setPrice', { coin: 'ETH', price: 2500 });
  const open = async (colorScheme: 'light' | 'dark') => {
    const page = await openPhone({ wallet, colorScheme });
    page.setDefaultTimeout(PATIENT.timeout);
    await page.setViewportSize({ width: 360, height: 640 });
    const perps = perpsScreens(page);
    await homeScreen(page).press('PERPS_BUTTON');
    await perps.search('ether');
    await perps.row('ETH').click();
    // The warning is a locator, looked up when it is waited for, so it can be made before there is
    // a warning.
    return { page, perps, warning: page.getByText(strings('perps.errors.tradedElsewhere')) };
  };
  const phones = [await open('light'), await open('dark')] as const;

  // Both orders are ready before either is sent, so neither phone prepares its order knowing of
  // the other's trade.
  for (const { perps } of phones) await perps.prepareLong('250');
  await Promise.all(phones.map(({ perps }) => perps.orderButton.click()));
  // Which phone loses the race is not fixed, so the first one to show the warning is taken. The
  // other wait may fail later without harm, and the test fails here if both do.
  const warned = await Promise.any(
    phones.map(async (phone) => {
      await phone.warning.waitFor();
      return phone;
    }),
  );
  expect(await readSize()).toBe('0.1');
  // Pressing again after the warning is the user's consent to a second trade, which adds another
  // 0.1.
  await warned.perps.orderButton.click();
  await expect.poll(readSize, PATIENT).toBe('0.2');

  for (const { perps } of phones) await perps.prepareHalf();
  // The phone that was warned goes first this time, so the warning awaited on the other one cannot
  // be left over from the opening.
  const [one, other] = warned === phones[0] ? phones : [phones[1], phones[0]];
  await one.perps.closeButton.click();
  // The first closing has to be in the books before the second phone tries the same.
  await expect.poll(readSize, PATIENT).toBe('0.1');
  await other.perps.closeButton.click();
  await other.warning.waitFor();
  expect(await readSize()).toBe('0.1');
  // Starting the closing afresh is taken as a new wish, and halves 0.1 to 0.05.
  await other.perps.closeHalf();
  await expect.poll(readSize, PATIENT).toBe('0.05');
});
