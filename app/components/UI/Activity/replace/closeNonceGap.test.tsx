import { wait } from '@nembra/controller-host';
import { controlWorld } from 'local-world/control';
import { generatePrivateKey, privateKeyToAddress } from 'viem/accounts';
import { expect, it, onTestFinished, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { ConfirmationSelectorsIDs as Confirm } from '~/screens/Confirmations/testIds';
import { openPayingWallet } from '~/test/openPayingWallet';
import { worldUrl } from '~/test/worldUrl';
import { ActivityView } from '../ActivityView';
import { CancelSpeedupSelectorsIDs as IDs } from '../testIds';

async function openWithGap() {
  const { ask, chain, from } = await openPayingWallet({ home: ActivityView });
  const { AccountsController } = Engine.context;
  AccountsController.setSelectedAccount(AccountsController.getAccountByAddress(from)!.id);
  const to = privateKeyToAddress(generatePrivateKey());
  const { result } = await ask({ to, value: '0x1', nonce: '0x1' }, { requireApproval: false });
  await result;
  await expect.element(page.getByTestId(IDs.CLOSE_GAP_BUTTON)).toBeVisible();
  return { chain, from, to };
}

it.each([
  { signer: 'a key', signsForMs: 0 },
  { signer: 'a slow device', signsForMs: 11_000 },
])('sends a payment that was waiting behind an unused nonce, signed by $signer', async ({ signsForMs }) => {
  const { chain, from, to } = await openWithGap();
  expect(await chain.getTransactionCount({ address: from })).toBe(0);
  const { KeyringController } = Engine.context;
  const sign = KeyringController.signTransaction.bind(KeyringController);
  const signing = vi.spyOn(KeyringController, 'signTransaction').mockImplementation(async (...request) => {
    await wait(signsForMs);
    return sign(...request);
  });
  onTestFinished(() => signing.mockRestore());
  await page.getByTestId(IDs.CLOSE_GAP_BUTTON).click();
  await page.getByTestId(Confirm.CONFIRM_BUTTON).click();
  await vi.waitFor(async () => expect(await chain.getBalance({ address: to })).toBe(1n), 30_000);
  await expect.element(page.getByTestId(IDs.CLOSE_GAP_BUTTON)).not.toBeInTheDocument();
});

it('does not replace a payment that another phone has made with the missing nonce meanwhile', async () => {
  const { chain, from, to } = await openWithGap();
  const control = controlWorld(worldUrl);
  onTestFinished(async () => {
    await control.setBlocks({ chainId: 1, blocks: 'instant' });
  });
  await control.setBlocks({ chainId: 1, blocks: 'manual' });
  await page.getByTestId(IDs.CLOSE_GAP_BUTTON).click();
  await expect.element(page.getByTestId(Confirm.CONFIRM_BUTTON)).toBeEnabled();
  await chain.impersonateAccount({ address: from });
  const shop = privateKeyToAddress(generatePrivateKey());
  const { baseFeePerGas } = await chain.getBlock();
  const maxFeePerGas = baseFeePerGas! + 1n;
  const payment = { account: from, chain: null, to: shop, value: 1n, nonce: 0, maxFeePerGas, maxPriorityFeePerGas: 1n };
  await chain.sendTransaction(payment);
  await page.getByTestId(Confirm.CONFIRM_BUTTON).click();
  await expect.element(page.getByTestId(Confirm.CONTAINER)).not.toBeInTheDocument();
  await chain.mine({ blocks: 1 });
  expect([await chain.getBalance({ address: shop }), await chain.getBalance({ address: to })]).toEqual([1n, 1n]);
});
