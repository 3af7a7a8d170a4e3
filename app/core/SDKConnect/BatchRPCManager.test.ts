/*
 * Plays a two-step batch through `start` and `take` to check that a refusal after a sent payment
 * reaches the app as an internal error that carries the payment's result, not as code 4001.
 */
import { expect, it } from 'vitest';
import { BatchRPCManager } from './BatchRPCManager';

it('does not report a batch as refused when one of its payments was sent', () => {
  const batches = new BatchRPCManager('test', () => '0x1');
  const params = [{ method: 'eth_sendTransaction' }, { method: 'personal_sign' }];
  const payment = batches.start({ id: 5, method: 'nembra_batch', params });
  const outcome = batches.take({ id: payment.id, result: '0xabc' });
  const signature = 'next' in outcome ? outcome.next : expect.fail();
  const refusal = { code: 4001, message: 'User rejected the request.' };
  expect(batches.take({ id: signature.id, error: refusal })).toMatchObject({
    answer: { id: 5, error: { code: -32603, data: { results: ['0xabc'], error: refusal } } },
  });
});
