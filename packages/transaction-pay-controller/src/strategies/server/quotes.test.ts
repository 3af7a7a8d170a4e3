/*
 * Runs getServerQuotes against a stubbed global fetch, once for each kind of reply, and compares
 * the outcome with the one that the row's isWorthRepeating selects. The messenger is just a table
 * from action names to fixed answers, with no remote flags set, so the code under test works with
 * its defaults.
 */
import type { Hex } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { afterEach, expect, it, vi } from 'vitest';
import type { PayStrategyQuotesRequest, TransactionPayQuoteRequest } from '../../types';
import { isUnreachable } from '../../utils/askService';
import { getServerQuotes } from './quotes';

// Restores the real fetch, so that one row's reply cannot leak into the next.
afterEach(() => vi.unstubAllGlobals());

const from: Hex = '0x00000000000000000000000000000000000000a1';
const token: Hex = '0x00000000000000000000000000000000000000b1';

it.each([
  { answer: 'is busy', fetch: async () => new Response('{}', { status: 503 }), isWorthRepeating: true },
  { answer: 'refuses', fetch: async () => new Response('{}', { status: 400 }), isWorthRepeating: false },
  { answer: 'knows no way', fetch: async () => Response.json({ results: [] }), isWorthRepeating: false },
])('a server that $answer gives no quotes, and is asked again: $isWorthRepeating', async (row) => {
  vi.stubGlobal('fetch', row.fetch);
  const answers: Record<string, object> = {
    'RemoteFeatureFlagController:getState': { remoteFeatureFlags: {} },
    'TransactionPayController:getServices': { intentsUrl: 'https://intents.example' },
  };
  const request = {
    ...{ from, sourceChainId: '0x1', sourceTokenAddress: token, sourceTokenAmount: '1', sourceBalanceRaw: '1' },
    ...{ targetAmountMinimum: '1', targetChainId: '0xa', targetTokenAddress: token },
  } as TransactionPayQuoteRequest;
  const found = getServerQuotes({
    accountSupports7702: false,
    messenger: { call: (action: string) => answers[action] },
    requests: [request],
    transaction: { txParams: { from } } as TransactionMeta,
  } as unknown as PayStrategyQuotesRequest);
  // A rejection is turned into a value: a fixed word if isUnreachable recognizes it, otherwise the
  // error itself, which matches neither expected outcome and so fails the row.
  const outcome = await found.catch((error) => (isUnreachable(error) ? 'unreachable' : error));
  expect(outcome).toEqual(row.isWorthRepeating ? 'unreachable' : []);
});
