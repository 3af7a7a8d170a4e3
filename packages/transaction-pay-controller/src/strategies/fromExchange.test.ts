/*
 * Tests how payments from a Hyperliquid account behave when something goes wrong, running the same
 * cases through Relay and through the server. Both ways share one signed announcement, one set of
 * transfer parameters and one fake messenger, and differ in the shape of their steps. The network
 * is a stubbed fetch, so the cases judge a payment by the paths it calls and by how its promise
 * ends. The last case also replaces the clock and carries a journal entry from a submission over
 * to a resumption.
 */
import { toErrorMessage } from '@nembra/primitives';
import { afterEach, expect, it, vi } from 'vitest';
import { CHAIN_ID_HYPERCORE } from '../constants';
import type { TransactionPayControllerMessenger } from '../types';
import { payFromHyperliquid } from './relay/payFromHyperliquid';
import { resumeRelayQuotes, submitRelayQuotes } from './relay/submit';
import { ServerStrategy } from './server/ServerStrategy';
import { createServerWay } from './server/submit';

const from = '0x00000000000000000000000000000000000000a1';
const domain = {
  name: 'HyperliquidSignTransaction',
  version: '1',
  chainId: 1,
  verifyingContract: '0x0000000000000000000000000000000000000000',
};
const parameters = {
  hyperliquidChain: 'Mainnet',
  destination: from,
  sourceDex: '',
  destinationDex: '',
  token: 'USDC:0x6d',
  amount: '1',
  nonce: 1,
};
const announcement = { domain, types: { NonceMapping: [] }, primaryType: 'NonceMapping', value: {} };
const messenger = {
  call: (action: string) => {
    // The result has 65 bytes, the length of an r, s and v signature: 64 repeated bytes and a
    // final 1b.
    if (action === 'KeyringController:signTypedMessage') return `0x${'11'.repeat(64)}1b`;
    // One object answers all other actions, so it carries the fields of several controllers at
    // once.
    return {
      signatureOrigins: ['https://exchange.example'],
      hyperliquidUrl: 'https://exchange.example',
      relayUrl: 'https://exchange.example',
      intentsUrl: 'https://exchange.example',
      remoteFeatureFlags: {},
      transactions: [],
    };
  },
} as unknown as TransactionPayControllerMessenger;
/**
 * Raw and human amounts agree at eight decimals: 100000000 / 10^8 = 1, the same "1" that the
 * transfer parameters carry.
 */
const sourceAmount = { raw: '100000000', human: '1' };

const relay = () => {
  const post = { endpoint: '/authorize', method: 'POST', body: {} };
  // The announcement stands before the transfer, and the first test relies on that order: a failed
  // announcement must keep the transfer from going out.
  const steps = [
    { kind: 'signature', items: [{ data: { sign: announcement, post } }] },
    { kind: 'transaction', items: [{ data: { action: { type: 'sendAsset', parameters } } }] },
  ];
  const quote = { original: { steps }, request: { from }, sourceAmount } as never;
  return payFromHyperliquid(quote, messenger);
};
const server = async () => {
  const post = { method: 'POST', body: {}, signatureFormat: 'queryParam' };
  const sending = { domain, types: { SendAsset: [] }, primaryType: 'HyperliquidTransaction:SendAsset' };
  const steps = [
    { sign: announcement, post: { ...post, endpoint: 'https://exchange.example/authorize' } },
    {
      sign: { ...sending, value: parameters },
      post: { ...post, endpoint: 'https://exchange.example/exchange', signatureFormat: 'rsv' },
    },
  ];
  const request = { from, isHyperliquidSource: true, sourceChainId: '0x539', sourceTokenAddress: '0x0' };
  const way = createServerWay({ messenger, signal: new AbortController().signal, transaction: {} as never });
  // Without a handOver method this would resolve quietly, and the tests that expect a rejection
  // would fail.
  await way.handOver?.({ original: { steps }, sourceAmount, request } as never);
};

// Without this, the replaced clock and fetch of one case would leak into the next.
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

it.each([
  { name: 'Relay', pay: relay },
  { name: 'the server', pay: server },
])('sends no dollars that $name might not attribute to the user, and reports a failure', async ({ pay }) => {
  // A new Response is made per call because a body can be read once only.
  const fetch = vi.fn(async (_url: string) => new Response('<html>', { status: 502 }));
  vi.stubGlobal('fetch', fetch);
  const error = await pay().catch((reason: unknown) => reason);
  expect(error).toMatchObject({ name: 'Error' });
  // The path /exchange must be absent: the transfer is not sent after the failed announcement.
  expect(fetch.mock.calls.map(([url]) => new URL(url).pathname)).toEqual(['/authorize']);
});

it.each([
  { name: 'Relay', pay: relay, told: 'The exchange gave no usable answer' },
  { name: 'the server', pay: server, told: undefined },
])("follows a payment by $name that the phone's system has sent twice, and no refused one", async ({ pay, told }) => {
  // The stub reads this variable when it answers, so assigning a new text below changes what the
  // second payment hears.
  let response = 'Insufficient balance';
  const answer = async (url: string) => Response.json(url.endsWith('/exchange') ? { status: 'err', response } : {});
  vi.stubGlobal('fetch', vi.fn(answer));
  await expect(pay()).rejects.toThrow(response);
  response = 'Invalid nonce: 1 has been used';
  // A used nonce means that the transfer already went out, so that refusal must not surface. Relay
  // goes on and stumbles over the stub's empty answers, while the server's hand-over simply
  // resolves.
  expect(await pay().catch(toErrorMessage)).toBe(told);
});

it.each([
  {
    name: 'Relay',
    status: 'waiting',
    original: { requestId: '0x1', steps: [], nembra: { isExecute: false } },
    submit: submitRelayQuotes,
    resume: resumeRelayQuotes,
  },
  {
    name: 'the server',
    status: 'PENDING',
    original: { id: '1', provider: 'one', steps: [{ sign: announcement }] },
    // Execution and resumption use separate instances, so whatever the second needs must come from
    // the noted progress.
    submit: (request: never) => new ServerStrategy().execute(request),
    resume: (request: never) => new ServerStrategy().resume(request),
  },
])("ends a payment by $name that the app's end interrupted, once it can no longer be sent", async (way) => {
  const { original, resume, status, submit } = way;
  // The answer is the way's own word for an open payment, so the resumption sees no outcome and
  // the later clock is what ends it.
  const fetch = vi.fn(async (_url: string) => Response.json({ status }));
  vi.stubGlobal('fetch', fetch);
  const run = { messenger, signal: new AbortController().signal, transaction: { id: '1' } };
  const request = { from, sourceChainId: CHAIN_ID_HYPERCORE, sourceTokenAddress: from };
  const quote = { request, original, sourceAmount };
  const progress = await new Promise((resolve) => {
    // The app is closed as soon as the payment is noted.
    const note = (noted: unknown) => {
      // Resolving gives the entry to the test, while the promise that never settles holds the
      // submission at its note.
      resolve(noted);
      return new Promise(() => {});
    };
    void submit({ ...run, quotes: [quote], journal: { note } } as never);
  });
  // Resuming only reads: it sends nothing.
  expect(fetch.mock.calls.map(([url]) => new URL(url).pathname)).toEqual(['/info']);
  // The real time is read before the clock is replaced, and the mocked clock then stands still at
  // that value.
  const inTwoDays = Date.now() + 2 * 86_400_000;
  vi.spyOn(Date, 'now').mockReturnValue(inTwoDays);
  await expect(resume({ ...run, progress } as never)).rejects.toMatchObject({ code: 'interrupted' });
});
