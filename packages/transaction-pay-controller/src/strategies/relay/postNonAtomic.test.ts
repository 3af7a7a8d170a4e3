import { afterEach, expect, it, vi } from 'vitest';
import { CHAIN_ID_MONAD, PaymentOverride } from '../../constants';
import type { TransactionPayControllerMessenger } from '../../types';
import { submitPostNonAtomic } from './postNonAtomic';
import { resumeRelayQuotes } from './submit';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const account = '0x00000000000000000000000000000000000000a1';
const settlement = {
  recipient: account,
  tokenAddress: '0x00000000000000000000000000000000000000d0',
  chainId: CHAIN_ID_MONAD,
  minimumAmount: '49500000',
} as const;

it('deposits the guaranteed amount into the vault when no node knows the payment, also after a restart and a lock', async () => {
  vi.useFakeTimers();
  const getCalls = vi.fn(async (_request: unknown) => ({ calls: [] }));
  const answers: Record<string, (...args: never[]) => unknown> = {
    'KeyringController:getState': () => ({ isUnlocked: false }),
    'NetworkController:findNetworkClientIdByChainId': () => 'node',
    'NetworkController:getNetworkClientById': () => ({ provider: { request: async () => null } }),
    // The payment's settings were lost when the app closed.
    'TransactionPayController:getState': () => ({ transactionData: {} }),
    'TransactionPayController:getPaymentOverrideData': getCalls as never,
  };
  let unlock = () => {};
  const unlocked = new Promise<void>((resolve) => {
    unlock = resolve;
  });
  const messenger = {
    call: (action: string, ...args: never[]) => answers[action]!(...args),
    waitUntil: () => unlocked,
  };
  const arrival = `0x${'a'.repeat(64)}` as const;
  const deposit = submitPostNonAtomic(settlement, arrival, {
    journal: { note: async () => {} },
    messenger: messenger as unknown as TransactionPayControllerMessenger,
    signal: new AbortController().signal,
    transaction: { id: 'withdrawal' } as never,
  });
  await vi.advanceTimersByTimeAsync(90_000);
  // The locked wallet could not sign them.
  expect(getCalls).not.toHaveBeenCalled();
  unlock();
  await vi.advanceTimersByTimeAsync(1_000);
  expect(getCalls).toHaveBeenCalledWith(
    expect.objectContaining({
      amount: '49.5',
      transactionData: expect.objectContaining({ paymentOverride: PaymentOverride.MoneyAccount }),
    }),
  );
  // This account has no vault: the money stays in the account, where it has arrived all the same.
  expect(await deposit).toEqual({ transactionHash: arrival });
});

it.each([
  { where: 'on one chain, by the payment itself', reference: { isOnOneChain: 'true' }, isKnown: true },
  { where: 'on another chain, by no transaction that is known', reference: {}, isKnown: false },
])('has arrived $where', async ({ reference, isKnown }) => {
  const deposit = `0x${'b'.repeat(64)}`;
  vi.stubGlobal('fetch', async () => Response.json({ status: 'success', inTxHashes: [deposit], txHashes: [] }));
  const call = () => ({ relayUrl: 'https://relay.example', transactions: [] });
  const followed = resumeRelayQuotes({
    messenger: { call },
    progress: { index: 0, count: 1, reference: { requestId: '0x1', ...reference } },
    signal: new AbortController().signal,
    transaction: { id: 'deposit' },
  } as never);
  await expect(followed).resolves.toEqual({ transactionHash: isKnown ? deposit : '0x0' });
});
