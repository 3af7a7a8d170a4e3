/*
 * Moves wallets from a simulated second device to a fresh phone. The phone scans what the device
 * shows and displays a code, which is typed on the device. Only then does the phone ask for a
 * password and finish the setup. An account name from the other device and a payment that reaches
 * the chain prove that names and keys have both come over.
 */
import { connectToChain, controlWorld } from 'local-world';
import { parseEther } from 'viem';
import { expect, it } from 'vitest';
import { AccountsMenuSelectorsIDs } from '~/screens/Menu/testIds';
import { ImportFromSeedSelectorsIDs, ImportPasswordStepIDs } from '~/screens/Onboarding/testIds';
import { accountsScreen } from '../drivers/accounts';
import { addDeviceScreen } from '../drivers/addDevice';
import { choosePasswordScreen } from '../drivers/choosePassword';
import { confirmScreen } from '../drivers/confirm';
import { landingScreen } from '../drivers/landing';
import { menuScreen } from '../drivers/menu';
import { metricsScreen, successScreen } from '../drivers/onboardingEnd';
import { setStage } from '../support/openApp';
import { preparePayment } from '../support/pay';

const password = 'otter plinth marzipan';
/**
 * The const assertion keeps the type as a string that starts with 0x, which viem demands of an
 * address. Ten times four digits give the forty it needs.
 */
const to = `0x${'7c4e'.repeat(10)}` as const;

it('brings the wallets of another device to a new phone, with their names, and pays from one', async () => {
  const { world, openPhone } = await setStage();
  const control = controlWorld(world.url);
  const page = await openPhone();
  await landingScreen(page).import();
  await page.getByTestId(ImportFromSeedSelectorsIDs.IMPORT_FROM_EXTENSION_LINK_ID).click();
  const sync = addDeviceScreen(page);
  await sync.scan((await control.run('sync-source', 'show', {})) as string);
  const code = await sync.readCode();
  // The code has to be read from the phone first, as it is made for this one exchange and the
  // device needs it to go on.
  await control.run('sync-source', 'typeCode', { code });
  await choosePasswordScreen(page, ImportPasswordStepIDs).fill(password);
  await choosePasswordScreen(page, ImportPasswordStepIDs).submit();
  await metricsScreen(page).decline();
  await successScreen(page).finish();
  // The words have never been shown on this phone.
  await menuScreen(page).open();
  // The entry for backing up has to be there, although the wallet came with its phrase.
  await page.getByTestId(AccountsMenuSelectorsIDs.BACK_UP).waitFor();
  await page.goBack();
  await accountsScreen(page).open();
  await accountsScreen(page).row('Expenses').waitFor();
  // Payments leave from the selected account, so this decides whose key has to sign.
  await accountsScreen(page).select('Expenses');
  const chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  await preparePayment(page, { symbol: 'ETH', amount: '0.5', to });
  await confirmScreen(page).confirm();
  // The address has held nothing before, so its balance is exactly the amount paid.
  await expect.poll(() => chain.getBalance({ address: to })).toBe(parseEther('0.5'));
});
