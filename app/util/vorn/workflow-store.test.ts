/*
 * Tests the store of active workflows, creation requests and archived payments through its
 * exported functions, and looks at the raw texts beneath them through `fastStorage`. Some tests
 * plant a damaged text under a key first, then check that the store neither accepts nor loses it.
 * Storage is emptied before each test, so the tests can share one wallet, chain and order.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { fastStorage } from '~/platform/fast-storage';
import {
  archiveStoredVornOrderPayment,
  clearStoredVornWorkflow,
  clearStoredVornWorkflowIfMatches,
  getArchivedVornOrderPayments,
  getStoredVornCreationRequest,
  getStoredVornRedemptionSubmission,
  getStoredVornWorkflow,
  type StoredVornWorkflow,
  storeArchivedVornOrderPayment,
  storeVornCreationRequest,
  storeVornRedemptionSubmissionIfRequestMatches,
  storeVornWorkflow,
  updateStoredVornWorkflowIfActive,
} from './workflow-store';

const wallet = `0x${'a'.repeat(40)}`;
const owner = [wallet, 10] as const;
const txHash = `0x${'1'.repeat(64)}`;
const order: StoredVornWorkflow = { kind: 'ORDER', id: 'o1', paymentLegs: { WLD: { txHash } } };
const request = { kind: 'REDEMPTION', quoteId: 'q1', requestId: 'r1' } as const;
const authorization = { quoteId: 'q1', requestId: 'r1', vornAmount: '7' };
/**
 * Wallet and chain repeat `owner`, and both ids repeat `request`, because the store checks a
 * submission against these values.
 */
const submission = { wallet, chainId: 10, authorization, signature: '0x12' } as never;

/**
 * Matches the family anywhere in the key, so it also finds the copies of unreadable texts, whose
 * keys continue after the wallet.
 */
const textsOf = (family: string) =>
  fastStorage
    .keys()
    .filter((key) => key.includes(`:${family}:`))
    .map((key) => fastStorage.get(key));
/**
 * Has to equal the key that the store builds. The store lower-cases the wallet, which is already
 * in lower case here.
 */
const keyOf = (family: string) => `VORN_WORKFLOWS_V1:${family}:10:${wallet}`;

beforeEach(() => {
  for (const key of fastStorage.keys()) fastStorage.remove(key);
});

describe('an active workflow', () => {
  it('is kept when others of different kinds are written at the same time', async () => {
    // All four calls start before the first has finished. A change reads the whole map and writes
    // it back, so without the store's queue a later write could drop another kind. The blank id is
    // refused on its own, and the upper-case address has to reach the same map as the lower-case
    // one.
    await Promise.all([
      storeVornWorkflow(...owner, order),
      storeVornWorkflow(...owner, { kind: 'CLAIM', id: 'c1' }),
      storeVornWorkflow(...owner, { kind: 'ORDER', id: ' ' }).catch(() => undefined),
      storeVornWorkflow(wallet.toUpperCase().replace('0X', '0x'), 10, { kind: 'RELEASE', id: 'l1' }),
    ]);
    expect(await getStoredVornWorkflow(...owner, 'ORDER')).toEqual(order);
    expect(await getStoredVornWorkflow(...owner, 'RELEASE')).toEqual({ kind: 'RELEASE', id: 'l1' });
    // The chain id is part of the key, so the same wallet has no order on chain 1.
    expect(await getStoredVornWorkflow(wallet, 1, 'ORDER')).toBeUndefined();
    for (const kind of ['ORDER', 'CLAIM', 'RELEASE'] as const) await clearStoredVornWorkflow(...owner, kind);
    // Once the last kind is gone, the key itself is removed and no `{}` is left behind.
    expect(textsOf('active')).toEqual([]);
  });

  it('is neither replaced nor removed by a caller that has not seen its last payment', async () => {
    await storeVornWorkflow(...owner, order);
    // The id is the same, but this workflow has no payment legs while the stored one has a WLD
    // hash.
    expect(await clearStoredVornWorkflowIfMatches(...owner, { kind: 'ORDER', id: 'o1' })).toBe(false);
    // Here the id decides: o1 is active, so o2 may not take its place.
    expect(await updateStoredVornWorkflowIfActive(...owner, { kind: 'ORDER', id: 'o2' })).toBe(false);
    expect(await clearStoredVornWorkflowIfMatches(...owner, order)).toBe(true);
  });

  it.each([
    { logIndex: -1 },
    { logIndex: 1.5 },
    { logIndex: 2 ** 53 },
    { txHash: '0x12' },
    { transactionId: ' ' },
    { paymentLegs: { WLD: {} } },
    { paymentLegs: [] },
  ])('is refused with %o', async (field) => {
    // The rest of the order is valid, so the field alone causes the refusal. For example, 2 ** 53
    // is one more than the largest safe integer.
    const attempt = storeVornWorkflow(...owner, { ...order, ...field } as StoredVornWorkflow);
    await expect(attempt).rejects.toThrow('Invalid VORN workflow state');
    expect(textsOf('active')).toEqual([]);
  });
});

describe('a creation request', () => {
  it('is pinned by a signed redemption', async () => {
    // No request is stored yet, so there is nothing to attach the signature to.
    expect(await storeVornRedemptionSubmissionIfRequestMatches(...owner, request, submission)).toBe(false);
    await storeVornCreationRequest(...owner, request);
    // The second pass shows that storing an identical signature again succeeds, as a retry would.
    for (let time = 0; time < 2; time++) {
      expect(await storeVornRedemptionSubmissionIfRequestMatches(...owner, request, submission)).toBe(true);
    }
    await expect(storeVornCreationRequest(...owner, { ...request, quoteId: 'q2' })).rejects.toThrow(
      'must be recovered',
    );
    // The same request without its signature is accepted and keeps the stored one.
    await storeVornCreationRequest(...owner, request);
    expect(await getStoredVornRedemptionSubmission(...owner)).toEqual(submission);
  });

  it('does not delete an unreadable one: its text is stored under another key', async () => {
    // The entry's kind, REDEMPTION, contradicts its key, ORDER. One such entry makes the whole map
    // of creation requests unreadable.
    const damaged = JSON.stringify({ ORDER: { ...request, redemptionSubmission: submission } });
    fastStorage.set(keyOf('creation'), damaged);
    expect(await getStoredVornCreationRequest(...owner, 'REDEMPTION')).toBeUndefined();
    // This write replaces the text under the main key, so the damaged one has to be copied first.
    await storeVornCreationRequest(...owner, { ...request, kind: 'CLAIM' });
    expect(textsOf('creation')).toContain(damaged);
    expect(await getStoredVornCreationRequest(...owner, 'CLAIM')).toBeDefined();
  });
});

describe('a payment that is set aside', () => {
  it('is written to the archive before it is removed from the active workflows', async () => {
    await storeVornWorkflow(...owner, order);
    expect(await archiveStoredVornOrderPayment(...owner, 'o2')).toBe(false);
    // The order is active, but the snapshot given in its place contains no payment.
    expect(await archiveStoredVornOrderPayment(...owner, 'o1', { kind: 'ORDER', id: 'o1' })).toBe(false);
    let checks = 0;
    const stopBeforeWriting = () => {
      // The third check comes after the archive is read and just before it is written, so a throw
      // there must leave the active order as it was.
      if (++checks === 3) throw new Error('stop');
    };
    await expect(archiveStoredVornOrderPayment(...owner, 'o1', undefined, stopBeforeWriting)).rejects.toThrow('stop');
    expect(await getStoredVornWorkflow(...owner, 'ORDER')).toEqual(order);
    expect(await archiveStoredVornOrderPayment(...owner, 'o1')).toBe(true);
    expect(await getStoredVornWorkflow(...owner, 'ORDER')).toBeUndefined();
    expect(await getArchivedVornOrderPayments(...owner)).toEqual([order]);
    // The same order without a payment removes its entry from the archive.
    await storeArchivedVornOrderPayment(...owner, { kind: 'ORDER', id: 'o1' });
    expect(await getArchivedVornOrderPayments(...owner)).toEqual([]);
  });

  // The texts are broken JSON, JSON that is not a list, and a list with an unpaid order.
  it.each(['{', '{}', '[{"kind":"ORDER","id":"o1"}]'])('is never dropped from a damaged archive: %s', async (text) => {
    fastStorage.set(keyOf('archive'), text);
    await expect(storeArchivedVornOrderPayment(...owner, order)).rejects.toThrow('Invalid archived VORN');
    // The archive is read before it is written, so the rejection leaves the text unchanged.
    expect(textsOf('archive')).toEqual([text]);
  });
});
