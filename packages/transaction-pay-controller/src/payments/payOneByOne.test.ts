import { expect, it, vi } from 'vitest';
import { CHAIN_ID_HYPERCORE } from '../constants';
import type { TransactionPayControllerMessenger } from '../types';
import { findPaymentSteps } from './paymentSteps';
import { payOneByOne, resumeOneByOne } from './payOneByOne';

const ARRIVED = '0xa1';
const ADD_BATCH = 'TransactionController:addTransactionBatch';

const money = { chainId: CHAIN_ID_HYPERCORE, token: '0xb1', account: '0xa1', amount: '1' };
const quote = {
  arrival: money,
  request: { from: money.account, sourceChainId: money.chainId, sourceTokenAddress: money.token },
  sourceAmount: { raw: '1' },
};

/** A payment of one call, which fails. */
function pay({ expiresAt, isAgreed }: { expiresAt?: string; isAgreed?: boolean }) {
  const call = vi.fn((action: string) => {
    if (action === ADD_BATCH) throw new Error('The call would fail');
    return { transactionData: {}, transactions: [] };
  });
  const messenger = call as unknown as TransactionPayControllerMessenger['call'];
  const note = vi.fn(async (_progress: unknown) => undefined);
  const follow = vi.fn(async () => ARRIVED);
  const way = {
    getReference: () => ({ id: '1', ...(expiresAt && { expiresAt }) }),
    prepare: async () => ({ transactions: [{}] }),
    handOver: async () => isAgreed,
    follow,
  };
  const run = {
    messenger: { call: messenger },
    transaction: { id: '1', txParams: {} },
    journal: { note },
    quotes: [quote],
  };
  const payment = payOneByOne(run as never, way as never);
  const resume = () => resumeOneByOne({ ...run, progress: note.mock.calls[0]![0] } as never, way as never);
  return { call, payment, resume };
}

it('follows a payment whose calls fail as long as its provider can still take the money, also after a restart', async () => {
  const taken = pay({ expiresAt: '1' });
  await expect(taken.payment).resolves.toEqual({ transactionHash: ARRIVED });
  await expect(taken.resume()).resolves.toEqual({ transactionHash: ARRIVED });
  const failed = pay({});
  await expect(failed.payment).rejects.toThrow('The call would fail');
  await expect(failed.resume()).rejects.toMatchObject({ code: 'interrupted' });
});

it('sends no calls while it is unknown whether the provider goes on', async () => {
  const { call, payment } = pay({ expiresAt: '1', isAgreed: false });
  await expect(payment).resolves.toEqual({ transactionHash: ARRIVED });
  expect(call).not.toHaveBeenCalledWith(ADD_BATCH, expect.anything());
});

it('does not take an approval and its speed-up for the whole payment after a restart', async () => {
  const batch = { transactionId: '1', batchId: '0xb1', callCount: 2 } as const;
  const step = { batchId: batch.batchId, hash: '0xa1', txParams: {} };
  const transactions = [
    { id: batch.transactionId, txParams: {} },
    { ...step, id: 'approval', status: 'dropped', replacedById: 'faster', time: 1 },
    { ...step, id: 'faster', status: 'confirmed', type: 'retry', time: 2 },
  ];
  const messenger = { call: () => ({ transactions }) };
  await expect(findPaymentSteps(batch, messenger as never)).rejects.toMatchObject({ code: 'interrupted' });
});
