/*
 * Opens a phone with a wallet of several accounts and waits until the account picker lists the
 * fifth one.
 */
import { testWallets } from 'local-world';
import { it } from 'vitest';
import { setStage } from '../support/openApp';

it('opens a ready wallet', async () => {
  const { openPhone } = await setStage();
  const page = await openPhone({ wallet: testWallets.manyAccounts });
  await page.getByTestId('account-picker').click();
  await page.getByText('Account 5').waitFor();
});
