/*
 * Runs the screening against a fake engine, a fresh store and a `fetch` that stays open until the
 * test answers it. Requests collect in `asked` in the order they were sent, so a test can answer
 * them in another order and then read the verdict from the store under its key. Tests that depend
 * on the waiting times use fake timers.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import type { RunningEngine } from '~/core/Engine/types';
import { ReduxService } from '~/core/redux/ReduxService';
import { createStore } from '~/store/createStore';
import { AppLogger } from '~/util/logger';
import { getBlockaidMetricsParams, startScreening, validateRequest } from './index';

/**
 * Each start is filled up with ones to 42 characters, the length of an address: '0xaa' is followed
 * by 38 ones.
 */
const [ME, MY_OTHER, STRANGER] = ['0xaa', '0xbb', '0xcc'].map((start) => start.padEnd(42, '1') as `0x${string}`);
const preferences = { securityAlertsEnabled: true };
const asked: { body: unknown; answer(response: Response): void }[] = [];

const verdict = (result_type: string) => Response.json({ result_type, reason: 'other' });
const stored = (key: string) => ReduxService.store.getState().securityAlerts.alerts[key];
const KEY = { securityAlertId: '0' };
const signature = { id: 7, method: 'personal_sign', params: ['0x01', ME] };

beforeEach(() => {
  asked.length = 0;
  // The fake controller holds this same object, so a test can switch the checks off by changing
  // it.
  preferences.securityAlertsEnabled = true;
  ReduxService.store = createStore();
  const context = {
    PreferencesController: { state: preferences },
    AccountsController: { listAccounts: () => [{ address: ME }, { address: MY_OTHER }] },
    TransactionController: { state: { transactions: [] } },
    NetworkController: {
      state: { selectedNetworkClientId: 'mainnet' },
      getNetworkClientById(id: string) {
        // The screening looks up the chain before it stores or sends anything, so this error ends
        // a check without a request.
        if (id !== 'mainnet') throw new Error('No such client');
        return { configuration: { chainId: '0x1' } };
      },
    },
  };
  // The state lists no transactions, so a final verdict for one reaches only the store.
  EngineHolder.hold({ context } as unknown as RunningEngine);
  vi.spyOn(AppLogger, 'log').mockReturnValue();
  vi.spyOn(globalThis, 'fetch').mockImplementation(
    (_url, init) =>
      new Promise((answer, fail) => {
        asked.push({ body: JSON.parse(String(init?.body)), answer });
        // Without this, an aborted request would stay pending, because only an answer settles the
        // promise otherwise.
        init?.signal?.addEventListener('abort', () => fail(init.signal?.reason));
      }),
  );
});

afterEach(() => {
  EngineHolder.hold(undefined);
  vi.useRealTimers();
  vi.restoreAllMocks();
});

it('gives no verdict to another request with the same id of the page, whatever key the page names', async () => {
  const first = startScreening(signature);
  // The page's request already carries the first key. `startScreening` spreads the request before
  // its own new key, so the copied one is overwritten.
  const second = startScreening({ ...signature, securityAlertId: first.securityAlertId });
  await vi.waitFor(() => expect(asked).toHaveLength(2));
  asked[0]!.answer(verdict('Malicious'));
  asked[1]!.answer(verdict('Benign'));
  await expect
    .poll(() => [first, second].map(({ securityAlertId }) => stored(securityAlertId)?.result_type))
    .toEqual(['Malicious', 'Benign']);
});

it('reports after five seconds that the check failed, and still shows a later verdict', async () => {
  vi.useFakeTimers();
  const screening = validateRequest(signature, KEY);
  // At 4,999 ms the in-progress result still stands; one more millisecond reaches the limit of
  // 5,000.
  await vi.advanceTimersByTimeAsync(4_999);
  expect(stored('0')?.result_type).toBe('RequestInProgress');
  await vi.advanceTimersByTimeAsync(1);
  expect(stored('0')?.result_type).toBe('Failed');
  // The request may stay open for ten seconds, and its check is still the newest for the key, so
  // this answer replaces the failed result.
  asked[0]!.answer(verdict('Malicious'));
  await screening;
  expect(stored('0')?.result_type).toBe('Malicious');
});

it('uses only the verdict of the newest check for a key', async () => {
  // Both calls run up to their first wait before either is answered, so the second has already
  // taken over the key.
  const [earlier, later] = [validateRequest(signature, KEY), validateRequest(signature, KEY)];
  expect(getBlockaidMetricsParams(stored('0'))).toMatchObject({ security_alert_response: 'loading' });
  await vi.waitFor(() => expect(asked).toHaveLength(2));
  asked[1]!.answer(verdict('Malicious'));
  await later;
  // The later check removed its entry when it finished. The earlier one therefore finds no match
  // for itself and drops its verdict.
  asked[0]!.answer(verdict('Benign'));
  await earlier;
  expect(stored('0')).toMatchObject({ result_type: 'Malicious', source: 'api', chainId: '0x1' });
});

it("sends one gas price and no claimed origin, and does not change the caller's record", async () => {
  // Writing to a frozen object throws in a module. The screening would catch that and store
  // 'Failed', so the 'Benign' below also shows that the record was left alone.
  const txParams = Object.freeze({ from: ME!, to: STRANGER, gas: '0x5208', maxFeePerGas: '0x9', type: '0x2' } as const);
  const request = { id: 1, method: 'eth_sendTransaction', origin: 'wc::https://harbor.example', params: [txParams] };
  const screening = validateRequest(request, { transactionMeta: { id: 'tx', txParams } });
  await vi.waitFor(() => expect(asked).toHaveLength(1));
  asked[0]!.answer(verdict('Benign'));
  await screening;
  expect(asked[0]!.body).not.toHaveProperty('origin');
  expect(asked[0]!.body).toMatchObject({ params: [{ gas: '0x5208', gasPrice: '0x9' }] });
  expect(asked[0]!.body).not.toHaveProperty('params.0.maxFeePerGas');
  // The stored copy of the request is taken before the origin is removed for the service, so it
  // still names the claimed one.
  expect(stored('tx')).toMatchObject({ result_type: 'Benign', req: { origin: request.origin } });
});

it.each([
  { name: 'an unknown verdict', answer: () => verdict('Fine') },
  { name: 'an error', answer: () => new Response('', { status: 500 }) },
  { name: 'silence', answer: undefined },
  { name: 'an unknown network', answer: undefined, networkClientId: 'gone' },
])('ends $name as a failed check', async ({ answer, networkClientId }) => {
  vi.useFakeTimers();
  const screening = validateRequest({ ...signature, networkClientId }, KEY);
  // Lets the pending steps run, so that the request is in `asked` before it is answered by index.
  await vi.advanceTimersByTimeAsync(1);
  if (answer) asked[0]!.answer(answer());
  else await vi.advanceTimersByTimeAsync(10_000);
  await screening;
  expect(stored('0')).toMatchObject({ result_type: 'Failed', reason: 'failed' });
});

it('sends nothing about a payment between own accounts, nor anything while the checks are switched off', async () => {
  // Sender and recipient differ and the recipient is in the account list, which ends the check
  // early.
  await validateRequest(
    { method: 'eth_sendTransaction', params: [{ from: ME, to: MY_OTHER }] },
    { transactionMeta: { id: 'tx' } },
  );
  preferences.securityAlertsEnabled = false;
  await validateRequest(signature, KEY);
  // The empty map shows that not even an in-progress result was stored.
  expect([asked, ReduxService.store.getState().securityAlerts.alerts]).toEqual([[], {}]);
});
