import { type Hex, ORIGIN_NEMBRA } from '@nembra/primitives';
import { TransactionType, WalletDevice } from '@nembra/transaction-controller';
import { stablecoins } from 'local-world';
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { startTrader, type Trader } from '~/test/startTrader';

const { usdt } = stablecoins;
const SOON = { timeout: 20_000 };
const token = { ...usdt, chainId: '0x1' };
const AMOUNT = 5_000_000n;

let trader: Trader;
beforeAll(async () => {
  trader = await startTrader();
}, 120_000);
beforeEach(async () => {
  for (const method of ['log', 'error', 'warn'] as const) vi.spyOn(console, method).mockReturnValue();
  await trader.begin();
  await trader.chain().setAutomine(false);
  return async () => {
    await trader.chain().setAutomine(true);
    await trader.end();
  };
}, 60_000);
afterAll(() => trader.stop());

const pending = async () => {
  const { findPendingAllowance } = await import('./steps');
  return findPendingAllowance(trader.transactions(), trader.wallet, token);
};

async function allow(amount: bigint, owner: Hex = trader.wallet): Promise<void> {
  const { EarnController } = trader.Engine.context;
  const { transactionMeta } = await EarnController.executeLendingTokenApprove({
    amount: String(amount),
    chainId: '0x1',
    protocol: 'aave',
    owner,
    underlyingTokenAddress: usdt.address,
    gasOptions: { gasLimit: 'none' },
    txOptions: {
      deviceConfirmedOn: WalletDevice.QX_MOBILE,
      origin: ORIGIN_NEMBRA,
      type: TransactionType.tokenMethodIncreaseAllowance,
    },
  });
  await trader.Engine.acceptPendingApproval(transactionMeta.id, undefined, { waitForResult: true });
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
    await expect.poll(() => news.at(-1), SOON).toBe(end);
    expect(await findFirstAction(trader.wallet, token, AMOUNT)).toMatchObject({ action: next });
  },
  120_000,
);

it('does nothing with the money of an account that was selected meanwhile', async () => {
  await expect(allow(AMOUNT, `0x${'1'.repeat(40)}`)).rejects.toThrow('Another account');
  expect(await pending()).toBeUndefined();
}, 60_000);
