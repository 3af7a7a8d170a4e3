/*
 * Changes accounts, networks, contacts and the currency in one wallet, reloads the page and looks
 * for each change again. All drivers share that one page, so each step starts from the screen
 * where the previous one ended, and moving a step can break those after it.
 */
import { testWallets } from 'local-world';
import { expect, it } from 'vitest';
import { accountsScreen } from '../drivers/accounts';
import { contactForm, contactsScreen } from '../drivers/contacts';
import { homeScreen } from '../drivers/home';
import { loginScreen } from '../drivers/login';
import { menuScreen } from '../drivers/menu';
import { networkForm, networkManager, networksScreen } from '../drivers/networks';
import { settingsScreen } from '../drivers/settings';
import { setStage } from '../support/openApp';

it('keeps a new name, a second phrase, a network, a contact and a currency over a restart', async () => {
  const { world, openPhone } = await setStage();
  const { funded, new: unused, manyAccounts } = testWallets;
  const page = await openPhone({ wallet: funded });
  const [accounts, networks, menu, settings] = [
    accountsScreen(page),
    networkManager(page),
    menuScreen(page),
    settingsScreen(page),
  ] as const;
  const back = () => page.getByRole('button', { name: 'Back', exact: true }).click();

  await accounts.open();
  // Frees the name "Account 1". After the restart, a row with that name stands for the imported
  // phrase, and "Savings" for the first one.
  await accounts.rename('Account 1', 'Savings');
  await accounts.importPhrase(unused.recoveryPhrase);
  await accounts.open();
  await accounts.select('Savings');

  await networks.open();
  await networks.choose('Base');
  await networks.open();
  await networks.openForm();
  await networkForm(page).add({ name: 'Harbour', rpcUrl: `${world.url}/chains/777`, chainId: '777', symbol: 'HRB' });
  // The coin's row on the home shows that the new network has been added and is in use.
  await homeScreen(page).row('HRB').waitFor();
  await networks.open();
  await networks.chooseAllPopular();

  await menu.open();
  await menu.choose('CONTACTS');
  await contactsScreen(page).openForm();
  await contactForm(page).save({ name: 'Ada', address: manyAccounts.addresses[0] });
  await back();
  await menu.choose('SETTINGS');
  await settings.open('GENERAL');
  await settings.chooseCurrency('EUR');

  // Stands for a restart: the wallet is locked again, and what it shows after the unlock has to
  // come from storage.
  await page.reload();
  await loginScreen(page).unlock(funded.password);
  // The sign shows that the currency was kept. It is polled because the total can appear later
  // than the home.
  await expect.poll(() => homeScreen(page).total.innerText(), { timeout: 15_000 }).toContain('€');
  await accounts.open();
  await accounts.row('Account 1').waitFor();
  await accounts.select('Savings');
  await menu.open();
  await menu.choose('CONTACTS');
  await contactsScreen(page).row('Ada').waitFor();
  await back();
  await menu.choose('NETWORKS');
  // 0x309 is 777 in hex (3 × 256 + 9), the network added above, so deleting it also proves that it
  // was kept.
  await networksScreen(page).delete('0x309');
});
