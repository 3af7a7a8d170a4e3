import { generatePrivateKey, privateKeyToAddress } from 'viem/accounts';
import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { ConfirmationSelectorsIDs as Confirm } from '~/screens/Confirmations/testIds';
import { openPayingWallet } from '~/test/openPayingWallet';
import { ActivityView } from '../ActivityView';
import { CancelSpeedupSelectorsIDs as IDs } from '../testIds';

it('lets a payment go on that waits behind a nonce which nothing uses', async () => {
  await page.viewport(412, 915);
  const { ask, chain, from } = await openPayingWallet({ home: ActivityView });
  const { AccountsController } = Engine.context;
  AccountsController.setSelectedAccount(AccountsController.getAccountByAddress(from)!.id);
  const to = privateKeyToAddress(generatePrivateKey());
  const { result } = await ask({ to, value: '0x1', nonce: '0x1' }, { requireApproval: false });
  await result;
  await expect.element(page.getByTestId(IDs.CLOSE_GAP_BUTTON), { timeout: 30_000 }).toBeVisible();
  expect(await chain.getTransactionCount({ address: from })).toBe(0);
  await page.getByTestId(IDs.CLOSE_GAP_BUTTON).click();
  await page.getByTestId(Confirm.CONFIRM_BUTTON).click();
  await vi.waitFor(async () => expect(await chain.getBalance({ address: to })).toBe(1n), 30_000);
  await expect.element(page.getByTestId(IDs.CLOSE_GAP_BUTTON), { timeout: 30_000 }).not.toBeInTheDocument();
}, 120_000);
