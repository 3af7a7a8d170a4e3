/*
 * Starts the app on the stored files of older installs and checks that they still open, keep their
 * accounts and can pay. Each case builds a vault from the test phrase, puts it into the files of
 * one version, and compares it before the unlock. The account that was selected in the old install
 * then makes a payment.
 */
import { connectToChain, testWallets } from 'local-world';
import { createStoredInstalls, storedInstallFacts } from 'local-world/wallets';
import { parseEther } from 'viem';
import { expect, it } from 'vitest';
import { strings } from '~/locales/i18n';
import { createVault } from '~/test/filesOfWallet';
import { accountsScreen } from '../drivers/accounts';
import { confirmScreen } from '../drivers/confirm';
import { loginScreen } from '../drivers/login';
import { setStage } from '../support/openApp';
import { preparePayment } from '../support/pay';
import { readPhoneFile } from '../support/phone';

const { recoveryPhrase, password } = testWallets.funded;
const addresses = [testWallets.funded.addresses[0], '0x0D3eB21b6b21833A4939Cfff4810E9AE0758e12C'] as const;
const to = `0x${'7c4e'.repeat(10)}` as const;

// Version -1 stands for files from before the first numbered one, so this case has the longest way
// to the present state.
it.each([
  { name: 'the first version', version: -1 },
  { name: 'a late one', version: 138 },
])('an install of $name opens with its accounts and pays', async ({ version }) => {
  const { world, openPhone } = await setStage();
  const chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  // The second account is the one that pays, so it needs coins of its own: 2 ETH cover the 0.5 and
  // the fee.
  await chain.setBalance({ address: addresses[1], value: parseEther('2') });
  const vault = await createVault({ recoveryPhrase, password, addresses });
  const { files, older } = createStoredInstalls({ vault, addresses }).find((it) => it.version === version)!;
  const page = await openPhone({ files, older });
  await loginScreen(page).waitFor();
  // Read the vault before the unlock: an open wallet soon stores it again, with accounts on other chains.
  const keys = JSON.parse((await readPhoneFile(page, 'persist-KeyringController')) ?? '');
  // The stored vault must be the same string as before, which shows that bringing the files up to
  // date has not rewritten the keys.
  expect(keys.vault).toBe(vault);
  await loginScreen(page).unlock(password);
  await page.getByRole('button', { name: strings('notifications.pre_prompt.not_now') }).click();

  const accounts = accountsScreen(page);
  await accounts.open();
  const [first, second] = storedInstallFacts.accountNames;
  // The old install had its second account selected, and that choice has to survive along with the
  // names.
  expect(await accounts.row(second).isChecked()).toBe(true);
  expect(await accounts.row(first).isChecked()).toBe(false);
  await accounts.select(second);

  await preparePayment(page, { symbol: 'ETH', amount: '0.5', to });
  await confirmScreen(page).confirm();
  await expect.poll(() => chain.getBalance({ address: to })).toBe(parseEther('0.5'));
});
