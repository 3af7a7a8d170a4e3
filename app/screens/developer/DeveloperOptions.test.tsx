/*
 * Drives the developer screens through the app's real engine. The first test opens confirmations
 * from the options page, beginning with a batch that must fail, and rejects what is pending before
 * it asks for the next one. The second test fills in the encryption form and follows a text
 * through encryption and back.
 */
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { CONFIRM_TABLES } from '~/tables/confirm';
import { press } from '~/test/gestures';
import { withConfirm } from '~/test/openPayingWallet';
import { renderFeature } from '~/test/renderFeature';
import { DEVELOPER_SCREENS } from './routes';
import { AesCryptoTestFormSelectorsIDs as aes } from './testIds';

const { SETTINGS } = RouteNames;

it("opens a feature's real confirmation for a test batch, or says why it cannot", async () => {
  await renderFeature(withConfirm({ screens: DEVELOPER_SCREENS, tables: { confirm: () => CONFIRM_TABLES } }));
  const { ApprovalController, RemoteFeatureFlagController } = Engine.context;
  const ask = async (name: string) => {
    // With pop, navigation returns to an options screen that is already in the stack instead of
    // adding a second one on top.
    NavigationHolder.navigation?.navigate(SETTINGS.DEVELOPER_OPTIONS, undefined, { pop: true });
    // The money section can show buttons with the same labels, so the first match is taken.
    await page.getByRole('button', { name, exact: true }).first().click();
  };
  await RemoteFeatureFlagController.updateRemoteFeatureFlags();
  // An override without contracts makes the batch fail, which tests the error message. It has to
  // be cleared before the confirmations below can open.
  RemoteFeatureFlagController.setFlagOverride('eip7702', { contracts: {} });
  await ask('Deposit');
  await expect.element(page.getByText('Chain does not support EIP-7702')).toBeVisible();

  RemoteFeatureFlagController.clearAllFlagOverrides();
  for (const [name, seen] of [
    ['Deposit', page.getByRole('heading', { name: 'Add funds' })],
    ['Claim', page.getByTestId('predict-claim-amount')],
    ['Withdraw', page.getByRole('heading', { name: 'Withdraw', exact: true })],
  ] as const) {
    await ask(name);
    await expect.element(seen).toBeVisible();
    // Ends the request of this pass, so that no approval is left over for the next one.
    for (const id of Object.keys(ApprovalController.state.pendingApprovals)) Engine.rejectPendingApproval(id);
  }
});

it('encrypts a text with a key derived from a password and a salt, and decrypts it again', async () => {
  await renderFeature({ home: DEVELOPER_SCREENS[SETTINGS.AES_CRYPTO_TEST_FORM]!.getComponent() });
  await page.getByTestId(aes.getInput('password')).fill('correct horse');
  await page.getByTestId(aes.getInput('text')).fill('a lamp');
  // The order matters: the key is made from the salt, and the record from the key.
  for (const step of ['salt', 'key', 'record']) {
    await press(aes.getButton(step));
    await expect.element(page.getByTestId(aes.getResult(step))).toBeVisible();
  }
  // Empties the field first, so the text that appears can only come from decrypting the record.
  await page.getByTestId(aes.getInput('text')).fill('');
  await press(aes.getButton('text'));
  await expect.element(page.getByTestId(aes.getResult('text'))).toHaveTextContent('a lamp');
});
