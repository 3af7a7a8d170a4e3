import { parseEther } from 'viem';
import { generatePrivateKey, privateKeyToAddress } from 'viem/accounts';
import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import * as hardware from '~/core/HardwareWallets';
import { addLedgerAccount } from '~/test/addLedgerAccount';
import { openPayingWallet } from '~/test/openPayingWallet';
import { ActivityView } from '../ActivityView';
import { CancelSpeedupSelectorsIDs as IDs } from '../testIds';

it('signs a transaction that has waited for its device since an earlier run, or cancels it from its row', async () => {
  const { ask, chain } = await openPayingWallet({ home: ActivityView });
  const from = await addLedgerAccount(hardware);
  await chain.setBalance({ address: from, value: parseEther('1') });
  // A new recipient, because other tests also pay from this device.
  const to = privateKeyToAddress(generatePrivateKey());
  const arrived = async () => Number(await chain.getBalance({ address: to }));
  const { TransactionController } = Engine.context;
  const leaveWaiting = async () => {
    const { transactionMeta, result } = await ask({ from, to, value: '0x1' } as never, { isStateOnly: true });
    result.catch(() => undefined);
    const record = TransactionController.state.transactions.find(({ id }) => id === transactionMeta.id)!;
    const fees = {
      gas: '0x5208',
      maxFeePerGas: '0x77359400',
      maxPriorityFeePerGas: '0x3b9aca00',
      type: '0x2',
    } as const;
    const txParams = { ...record.txParams, ...fees };
    TransactionController.updateTransaction(
      { ...record, txParams, status: 'approved', isAwaitingSigner: true },
      'As the next run finds it',
    );
  };
  await leaveWaiting();
  // Meanwhile the network fee has risen above the confirmed price.
  const block = await chain.getBlock();
  await chain.setNextBlockBaseFeePerGas({ baseFeePerGas: 5_000_000_000n });
  await chain.mine({ blocks: 1 });
  await page.getByTestId(IDs.SIGN_BUTTON).click();
  await expect.element(page.getByText('The network fee has risen')).toBeVisible();
  await chain.setNextBlockBaseFeePerGas({ baseFeePerGas: block.baseFeePerGas ?? 0n });
  await chain.mine({ blocks: 1 });
  expect(await arrived()).toBe(0);
  await page.getByTestId(IDs.SIGN_BUTTON).dblClick();
  await vi.waitFor(async () => expect(await arrived()).toBe(1), 30_000);
  // Until the wallet has seen the block, the payment's row has a button to cancel it too.
  await vi.waitFor(() => expect(TransactionController.state.transactions[0]?.status).toBe('confirmed'));
  await expect.element(page.getByText('Not sent')).not.toBeInTheDocument();
  await expect.element(page.getByTestId(IDs.CANCEL_BUTTON)).not.toBeInTheDocument();

  await leaveWaiting();
  await expect.element(page.getByTestId(IDs.SIGN_BUTTON)).toBeVisible();
  await page.getByTestId(IDs.CANCEL_BUTTON).click();
  await expect.element(page.getByTestId(IDs.SIGN_BUTTON)).not.toBeInTheDocument();
  expect(TransactionController.state.transactions).toHaveLength(1);
  expect(await arrived()).toBe(1);
});
