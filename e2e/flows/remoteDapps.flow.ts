import { connectToChain, testWallets } from 'local-world';
import { playedChannels } from 'local-world/dapps';
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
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
const MAYA = `0x${'7c4e'.repeat(10)}` as const;

it('connects a dapp on another device by its pasted code, pays it, and disconnects it in the list', async () => {
  const { world, openPhone } = await setStage();
  const page = await openPhone({ wallet });
  page.setDefaultTimeout(30_000);
  const play = await playedChannels.walletconnect?.();
  const dapp = await play?.({ worldUrl: world.url });
  if (!dapp) throw new Error('There is no such channel');

  await homeScreen(page).openScanner();
  await scannerScreen(page).paste(dapp.link);
  const sheet = page.getByTestId(ConnectIDs.CONTAINER);
  await expect.poll(() => sheet.innerText()).toContain('Anyone can use this name');
  await picture(page, 'connect');
  await sheet.getByTestId(ConnectIDs.CONNECT_BUTTON).click();
  const { accounts, request } = await dapp.connected;
  const [from = ''] = accounts;
  expect(accounts).toHaveLength(1);

  const paid = request({ method: 'eth_sendTransaction', params: [{ from, to: MAYA, value: '0x2386f26fc10000' }] });
  const confirm = confirmScreen(page);
  await confirm.waitFor();
  await picture(page, 'confirm');
  await confirm.confirm();
  expect(await paid).toMatch(/^0x/);
  const chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  await expect.poll(() => chain.getBalance({ address: MAYA }), { timeout: 30_000 }).toBe(10n ** 16n);

  await menuScreen(page).open();
  await menuScreen(page).choose('SETTINGS');
  await settingsScreen(page).open('SECURITY');
  await picture(page, 'security');
  await page.getByTestId(SecurityIDs.SDK_SECTION).click();
  await page.getByTestId(AppsIDs.APP).waitFor();
  await picture(page, 'list');
  await page.getByTestId(AppsIDs.DISCONNECT_BUTTON).click();
  await picture(page, 'disconnect');
  await page.getByTestId(AppsIDs.CONFIRM_BUTTON).click();
  await page.getByTestId(AppsIDs.APP).waitFor({ state: 'detached' });
  await picture(page, 'empty');
  await expect(request({ method: 'eth_chainId', params: [] })).rejects.toThrow();
  await dapp.stop();
});

async function picture(page: Page, name: string): Promise<void> {
  for (const colorScheme of ['dark', 'light'] as const) {
    await page.emulateMedia({ colorScheme });
    await page.waitForTimeout(700);
    await page.screenshot({ path: `/work/tmp/wconnect/${name}-${colorScheme}.png` });
  }
}
