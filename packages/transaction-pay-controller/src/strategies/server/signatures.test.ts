/*
 * Checks which messages get signed, where signatures are sent, and how a failed post is
 * classified. createStep builds a permit step that passes, and a test overrides the few fields
 * that it is about, so a refusal can be traced to them. submit runs such a step through
 * submitSignatureStep with a mocked signer and a stubbed fetch. The last test goes through
 * createServerWay instead, to show what handOver makes of the same errors. The mocks are shared by
 * the whole module, so their recorded calls are cleared after each test.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { TransactionPayControllerMessenger } from '../../types';
import type { SignatureTerms } from './checkSignature';
import type { ServerSignatureStep } from './serverApi';
import { createServerWay } from './submit';
import { LostAnswerError, submitSignatureStep } from './submitSignatureStep';

const from = '0x00000000000000000000000000000000000000a1';
const token = '0x00000000000000000000000000000000000000b1';
const request = { from, sourceChainId: '0x1', sourceTokenAddress: token } as const;
const provider = '0x00000000000000000000000000000000000000c1';
/**
 * The payment costs 100 raw units and only the provider's address is allowed. The default step
 * asks for 1 and passes; the refused cases ask for 101, one above the limit.
 */
const terms = { raw: '100', human: '1', isAllowed: (address: string) => address === provider, request };
const permit2 = '0x000000000022D473030F116dDEE9F6B43aC78BA3';
/**
 * 32 bytes of r, 32 bytes of s and a last byte 0x1b, which is the v of 27 expected below.
 */
const signature = `0x${'11'.repeat(32)}${'22'.repeat(32)}1b`;
const origins = ['https://pay.example'];
/**
 * Twenty minutes ahead in seconds, computed from the real clock when the module loads, so the
 * deadline lies ahead whenever the tests run.
 */
const soon = String(Math.floor(Date.now() / 1000) + 1_200);
const inYears = '4102444800';

/**
 * Stands in for every messenger action in submitSignatureStep, so "not called" also proves that no
 * other action was requested.
 */
const sign = vi.fn(async () => signature);
const messenger = { call: sign } as unknown as TransactionPayControllerMessenger;
/**
 * Builds a new Response per call because a body can be read only once. The 'ok' status matters:
 * with the 'rsv' format a post without it counts as failed.
 */
const post = vi.fn(async (_url: string, _init?: RequestInit) => Response.json({ status: 'ok' }));
beforeEach(() => vi.stubGlobal('fetch', post));
afterEach(() => {
  vi.unstubAllGlobals();
  vi.clearAllMocks();
});

type Changes = {
  endpoint?: string;
  format?: string;
  primaryType?: string;
  value?: object;
  contract?: string;
  chainId?: number;
  fields?: string[];
};
/**
 * Overrides in value are merged over the defaults, while fields replaces the declared type list.
 * The two are independent, so a message can hold a value that its types do not declare. Such a
 * value is not covered by the signature, which is what the case with 'holder', 'spender' and
 * 'allowed' relies on.
 */
const createStep = (changes: Changes = {}): ServerSignatureStep =>
  ({
    sign: {
      domain: { name: 'Pay', chainId: changes.chainId ?? 1, verifyingContract: changes.contract ?? token },
      types: {
        [changes.primaryType ?? 'Permit']: (changes.fields ?? ['value']).map((name) => ({ name, type: 'uint256' })),
      },
      primaryType: changes.primaryType ?? 'Permit',
      value: { deadline: soon, sigDeadline: soon, spender: provider, validBefore: soon, value: '1', ...changes.value },
    },
    post: {
      endpoint: changes.endpoint ?? 'https://pay.example/sign?order=7',
      method: 'POST',
      body: { order: 7 },
      signatureFormat: changes.format ?? 'rsv',
    },
  }) as ServerSignatureStep;

const submit = (changes?: Changes, given: SignatureTerms = terms) =>
  submitSignatureStep(createStep(changes), given, messenger, origins);
/**
 * Reads the first recorded post. If nothing was posted, the destructuring throws and the test
 * fails.
 */
const sent = () => {
  const [url, init] = post.mock.calls[0]!;
  return { url, body: JSON.parse(String(init?.body)) };
};

it("splits a signature, or inserts it into the endpoint's address", async () => {
  await submit();
  expect(sent().body).toEqual({
    order: 7,
    signature: { r: `0x${'11'.repeat(32)}`, s: `0x${'22'.repeat(32)}`, v: 27 },
  });
  // Without this, sent would return the first post again and the query format would go untested.
  post.mockClear();
  await submit({ format: 'queryParam' });
  expect(sent()).toEqual({ url: `https://pay.example/sign?order=7&signature=${signature}`, body: { order: 7 } });
});

describe('refuses to sign', () => {
  // The first host merely begins with the allowed name, which shows that the whole origin has to
  // match. The stranger is the account's own address, which isAllowed does not accept. In the case
  // with two amounts, permitted says 1 but details says 101, so looking at the harmless one would
  // miss the excess over 100.
  it.each([
    ['for an unknown place', { endpoint: 'https://pay.example.evil.example/sign' }],
    ['for a place without encryption', { endpoint: 'http://pay.example/sign' }],
    ['that gives away more than the payment costs', { value: { value: '101' } }],
    ['that lets a stranger take the payment', { value: { spender: from } }],
    ['that gives away another token', { contract: from.replace('a1', 'b2') }],
    ['for another chain', { chainId: 10 }],
    ['that gives away all, with an amount that is not signed', { fields: ['holder', 'spender', 'allowed'] }],
    ['that pays somebody out of the account', { primaryType: 'TransferWithAuthorization', value: { value: '101' } }],
    [
      'that lets others take another token',
      { primaryType: 'PermitTransferFrom', contract: permit2, value: { permitted: { token: from, amount: '1' } } },
    ],
    [
      'that names one amount and means another',
      {
        primaryType: 'PermitSingle',
        contract: permit2,
        value: { permitted: { token, amount: '1' }, details: { token, amount: '101', expiration: soon } },
      },
    ],
    ['that can be used for years', { value: { deadline: inYears } }],
    [
      'that lets others take the token for years',
      {
        primaryType: 'PermitSingle',
        contract: permit2,
        value: { details: { token, amount: '1', expiration: inYears } },
      },
    ],
    ['that hands over the account', { primaryType: 'Delegation' }],
    ['that sells something', { primaryType: 'Order' }],
    [
      'that sends dollars from the exchange',
      { primaryType: 'HyperliquidTransaction:SendAsset', value: { amount: '1' } },
    ],
  ])('%s', async (_, changes) => {
    await expect(submit(changes)).rejects.toThrow();
    // A rejection alone is not enough. Once a signature exists it may be used, so the checks must
    // fail before the signer is asked.
    expect(sign).not.toHaveBeenCalled();
  });
});

// The last column tells whether the error is a LostAnswerError when the exchange is the source.
// The answers are functions because each is needed twice, once per source, and a Response can be
// read only once.
it.each([
  [
    'a refusal in the answer',
    () => Response.json({ status: 'err' }),
    'Signature step rejected by server: {"status":"err"}',
    false,
  ],
  ['an answer that says nothing', () => Response.json({}), 'Signature step without a usable answer: {}', true],
  [
    'a page in place of an answer',
    () => new Response('<html>'),
    'Signature step without a usable answer: undefined',
    true,
  ],
  ['a refusal by status', () => new Response('', { status: 400 }), 'Signature step POST failed: 400', false],
  ['no answer', () => Promise.reject(new Error('offline')), 'Signature step POST failed: offline', true],
] as const)('tells %s from a payment that may be under way', async (_, answer, message, isLost) => {
  // The refusal table above uses the same primary type without isHyperliquidSource; here the flag
  // is set and the message gets as far as the post.
  const sending = { primaryType: 'HyperliquidTransaction:SendAsset', value: { token: 'USDC:0x6d', amount: '1' } };
  for (const { changes, isHyperliquidSource, isOut } of [
    { changes: sending, isHyperliquidSource: true, isOut: isLost },
    // A permit can be used whatever the provider answers.
    { changes: {}, isHyperliquidSource: false, isOut: true },
  ]) {
    post.mockImplementationOnce(async () => answer());
    const given = { ...terms, request: { ...request, isHyperliquidSource } };
    // Turns the rejection into a value so that its message and its class can both be checked. If
    // submit resolved, error would be undefined and the next line would fail.
    const error = await submit(changes, given).catch((reason: unknown) => reason);
    expect(error).toMatchObject({ message });
    expect(error instanceof LostAnswerError).toBe(isOut);
  }
});

it('hands over a permit beside calls: even if refused it can still be used, so no calls are sent', async () => {
  // Signing returns the signature; each other action gets one object that serves both the contract
  // check and the list of origins.
  const call = (action: string) =>
    action.endsWith('signTypedMessage') ? signature : { isAllowedContract: () => true, signatureOrigins: origins };
  const way = createServerWay({ messenger: { call }, transaction: {}, signal: new AbortController().signal } as never);
  // The permit stands beside an ordinary call, and the quote is not gasless, so handOver posts the
  // signature and leaves the call to the account.
  const steps = [createStep(), { to: token, data: '0x', value: '0' }];
  const quote = { original: { id: '1', provider: 'one', steps }, request, sourceAmount: terms } as never;
  // The signature step is what gives this reference an expiry. It is in milliseconds, and a
  // precision of -4 tolerates a difference below 5,000, which absorbs the rounding of the deadline
  // to whole seconds and the time that the test takes.
  const { expiresAt } = (await way.getReference?.(quote)) ?? {};
  // Blocks and status answers may lag behind the deadline.
  expect(Number(expiresAt)).toBeCloseTo((Number(soon) + 600) * 1000, -4);
  await expect(way.handOver?.(quote)).resolves.toBe(true);
  // For a permit, submitSignatureStep turns even a 400 into a LostAnswerError. handOver therefore
  // resolves to false and does not reject, because the signature is already out.
  post.mockImplementationOnce(async () => new Response('', { status: 400 }));
  await expect(way.handOver?.(quote)).resolves.toBe(false);
});
