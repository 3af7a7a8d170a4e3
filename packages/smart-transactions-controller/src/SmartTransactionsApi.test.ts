import { expect, it } from 'vitest';
import { SmartTransactionsApi } from './SmartTransactionsApi';

const hash = `0x${'ab'.repeat(32)}` as const;

const answering = (answer: unknown) =>
  new SmartTransactionsApi({
    url: 'https://relay.example',
    clientId: 'mobile',
    fetch: async () => Response.json(answer),
    getBearerToken: async () => undefined,
  });

it.each([null, '', '0x12'])('knows an accepted payment whose hash is still %j', async (txHash) => {
  const api = answering({ uuid: 'one', txHash });
  const submission = api.submit({ chainId: '0x1', signedTransactions: [[hash]], transactionIds: ['a'] });
  await expect(submission).resolves.toMatchObject({ uuid: 'one' });
});

it('takes no more fees than an account can sign for quickly', async () => {
  const fees = Array.from({ length: 10_000 }, () => ({ maxFeePerGas: '2', maxPriorityFeePerGas: '1' }));
  await expect(answering({ fees }).fetchFees('0x1', [])).resolves.toHaveLength(50);
});

it('reads the statuses of all payments beside a malformed one', async () => {
  const answer = {
    one: { status: 'success', minedHash: hash },
    two: { status: 'pending', minedHash: null },
    three: null,
  };
  await expect(answering(answer).fetchStatuses('0x1', Object.keys(answer))).resolves.toEqual({
    one: { status: 'success', minedHash: hash },
    two: { status: 'pending', minedHash: undefined },
    three: { status: 'unknown' },
  });
});
