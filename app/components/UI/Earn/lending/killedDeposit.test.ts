import { type Hex, ORIGIN_NEMBRA } from '@nembra/primitives';
import { type AddTransactionResult, TransactionType, WalletDevice } from '@nembra/transaction-controller';
import { stablecoins } from 'local-world';
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { startTrader, type Trader } from '~/test/startTrader';

const { usdt } = stablecoins;
const token = { ...usdt, chainId: '0x1' };
const AMOUNT = 5_000_000n;

let trader: Trader;
beforeAll(async () => {
  trader = await startTrader();
});
beforeEach(async () => {
  for (const method of ['log', 'error', 'warn'] as const) vi.spyOn(console, method).mockReturnValue();
  await trader.begin();
  await trader.chain().setAutomine(false);
  return async () => {
    await trader.chain().setAutomine(true);
    await trader.end();
  };
});
afterAll(() => trader.stop());

const pending = async () => {
  const { findPendingAllowance } = await import('./steps');
  return findPendingAllowance(trader.transactions(), trader.wallet, token);
};

const describe = (amount: bigint, type: TransactionType, owner: Hex = trader.wallet) => ({
  amount: String(amount),
  chainId: '0x1',
  protocol: 'aave',
  owner,
  underlyingTokenAddress: usdt.address,
  gasOptions: { gasLimit: 'none' } as const,
  txOptions: { deviceConfirmedOn: WalletDevice.QX_MOBILE, origin: ORIGIN_NEMBRA, type },
});
const approve = ({ transactionMeta: { id } }: AddTransactionResult) =>
  trader.Engine.acceptPendingApproval(id, undefined, { waitForResult: true });

async function allow(amount: bigint, owner?: Hex): Promise<void> {
  const { EarnController } = trader.Engine.context;
  const operation = describe(amount, TransactionType.tokenMethodIncreaseAllowance, owner);
  await approve(await EarnController.executeLendingTokenApprove(operation));
}

it.each([
  { when: 'before', end: 'failed', next: 'ALLOWANCE_INCREASE' },
  { when: 'after', end: 'confirmed', next: 'DEPOSIT' },
] as const)(
  'goes on at the right step when the app is killed $when the allowance is sent',
  async ({ when, end, next }) => {
    const { findFirstAction } = await import('./steps');
    const { followTransaction } = await import('./followTransaction');
    await trader.killDuring(() => allow(AMOUNT), { request: /eth_sendRawTransaction/, when, time: 1 });

    const sent = await pending();
    const news: string[] = [];
    followTransaction(sent!.id, (heard) => news.push(heard));
    await trader.chain().setAutomine(true);
    await trader.chain().mine({ blocks: 1 });
    await expect.poll(() => news.at(-1)).toBe(end);
    expect(await findFirstAction(trader.wallet, token, AMOUNT)).toMatchObject({ action: next });
  },
);

it('does not count an allowance that a pending deposit will use', async () => {
  const { findFirstAction } = await import('./steps');
  await trader.chain().setAutomine(true);
  await allow(AMOUNT);
  await expect.poll(() => findFirstAction(trader.wallet, token, AMOUNT)).toMatchObject({ action: 'DEPOSIT' });
  await trader.chain().setAutomine(false);
  const { EarnController } = trader.Engine.context;
  await approve(await EarnController.executeLendingDeposit(describe(AMOUNT, TransactionType.lendingDeposit)));
  expect(await findFirstAction(trader.wallet, token, AMOUNT)).toEqual({
    action: 'ALLOWANCE_INCREASE',
    needsAllowanceReset: false,
  });
});

it('lists a token that is taken back, also if the user lists tokens by hand', async () => {
  const { AssetsController, EarnController, PreferencesController } = trader.Engine.context;
  const listAdded = () => Object.values(AssetsController.state.customAssets).flat();
  await trader.chain().setAutomine(true);
  await trader.chain().mint({ token: usdt.address, to: trader.wallet, amount: AMOUNT });
  await allow(AMOUNT);
  await expect.poll(pending).toBeUndefined();
  await approve(await EarnController.executeLendingDeposit(describe(AMOUNT, TransactionType.lendingDeposit)));
  PreferencesController.setUseTokenDetection(false);
  AssetsController.resetState();
  const half = describe(AMOUNT / 2n, TransactionType.lendingWithdraw);
  await approve(await EarnController.executeLendingWithdraw(half));
  await expect.poll(listAdded).toContain(`eip155:1/erc20:${usdt.address.toLowerCase()}`);
});

it('does not use the money of an account that was selected meanwhile', async () => {
  await expect(allow(AMOUNT, `0x${'1'.repeat(40)}`)).rejects.toThrow('Another account');
  expect(await pending()).toBeUndefined();
});
