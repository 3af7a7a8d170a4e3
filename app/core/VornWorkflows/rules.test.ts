/*
 * Tests the rules that decide when a payment counts as made, when a failed report is tried again,
 * which signatures are accepted, how long an action may hold the screen and when a workflow is
 * polled. The first groups call plain functions with small made-up orders. The later ones run
 * subclasses of the frame and the loader on a fake clock, so that minutes pass at once. Their
 * helpers switch the clock first and return the handles that a test needs to change the wallet or
 * end the action.
 */
import { ConnectionLostError } from '@nembra/controller-host';
import { VORN_TYPED_DATA_SCHEMAS, VornApiError, type VornOrder, type VornTypedData } from '@nembra/vorn-protocol';
import { privateKeyToAccount } from 'viem/accounts';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { simulatedPhone } from '~/platform/simulated-phone';
import { VornTransactionPendingError } from '~/util/vorn';
import {
  hasSubmittedOrderPayment,
  hasUnattachedOrderEvidence,
  isRetryablePaymentSyncError,
  withoutStoredPaymentForLeg,
  withStoredPaymentForLeg,
} from './paymentEvidence';
import { requireValidVornSignature, withVornSigningTimeout } from './signing';
import type { VornWorkflowState } from './types';
import { WorkflowFrame } from './WorkflowFrame';
import { WorkflowLoader } from './WorkflowLoader';

/**
 * Has the length of a real hash, 0x and 64 digits. It serves as payment hash and, further down, as
 * the salt of a domain.
 */
const txHash = `0x${'1'.repeat(64)}` as const;
/**
 * Holds just the fields that the rules read; the cast hides the rest from the compiler.
 */
const orderOf = (fields: object) => ({ paymentLegs: [{ assetId: 'USDT' }], ...fields }) as unknown as VornOrder;
/**
 * The given fields go to the first leg alone, so the second leg stays unpaid in each case.
 */
const twoLegs = (fields = {}) => orderOf({ paymentLegs: [{ assetId: 'WLD', ...fields }, { assetId: 'ZELK' }] });

// A pending payment is enough by itself, even without an order. Otherwise a complete status or the
// hash of a single leg counts, so an order with one of two legs paid is already treated as
// submitted.
it.each([
  [undefined, true, true],
  [orderOf({ paymentStatus: 'COMPLETE' }), false, true],
  [orderOf({}), false, false],
  [twoLegs({ txHash }), false, true],
  [twoLegs(), false, false],
  [twoLegs(), true, true],
])('whether an order is paid, case %#', (order, isPending, isPaid) => {
  expect(hasSubmittedOrderPayment(order, isPending)).toBe(isPaid);
});

// A server failure such as 503 and an API error without a status may pass, while a 409 is an
// answer that a repeat would not change. The lost connection is known by its class: a plain error
// that merely mentions the network is not retried.
it.each([
  [new VornApiError('VORN request failed with status 503', undefined, 503), true],
  [new VornApiError('VORN read timed out'), true],
  [new VornApiError('VORN request failed with status 409', 'QUOTE_USED', 409), false],
  [new ConnectionLostError('Network request failed'), true],
  [new Error('network errors'), false],
  [new Error('Insufficient VORN balance'), false],
])('%s may be tried again: %s', (error, isRetryable) => {
  expect(isRetryablePaymentSyncError(error)).toBe(isRetryable);
});

it('keeps the payment of each leg under its asset, whatever the case of its name', () => {
  const order = { kind: 'ORDER', id: 'o', paymentLegs: { wld: { txHash } } } as const;
  // The stored key is in small letters and the leg in capitals, yet they belong together. The leg
  // has no hash of its own, so the stored one is still to be reported.
  expect(hasUnattachedOrderEvidence(twoLegs(), order)).toBe(true);
  // The leg now carries the same hash, so nothing is left to report.
  expect(hasUnattachedOrderEvidence(twoLegs({ txHash }), order)).toBe(false);
  // This order has only a USDT leg. A stored payment that fits none of the legs still counts as
  // evidence and must not be dropped.
  expect(hasUnattachedOrderEvidence(orderOf({}), order)).toBe(true);
  // The entry under the small key is replaced. A second one under WLD would leave two records of
  // one payment.
  expect(withStoredPaymentForLeg(order, { assetId: 'WLD' }, { txHash, logIndex: 2 }).paymentLegs).toEqual({
    wld: { txHash, logIndex: 2 },
  });
  expect(withoutStoredPaymentForLeg(order, { assetId: 'WLD' })).toEqual({ kind: 'ORDER', id: 'o', paymentLegs: {} });
  // Adding and removing the payment of one leg must leave that of the other leg as it was.
  const paid = withStoredPaymentForLeg(order, { assetId: 'usdt' }, { txHash });
  expect(withoutStoredPaymentForLeg(paid, { assetId: 'USDT' })).toEqual(order);
});

describe('a signature', () => {
  // A fixed test key, so that the address and signatures are the same on each run.
  const account = privateKeyToAccount(`0x${'7'.repeat(64)}`);
  // The schema is cut to its first two fields, which lets a message with just two values be
  // signed.
  const typedData = {
    types: { Claim: VORN_TYPED_DATA_SCHEMAS.Claim.slice(0, 2) },
    primaryType: 'Claim',
    domain: { name: 'VORN Platform', version: '1', chainId: 10, salt: txHash },
    message: { chainId: 10, quoteId: 'q' },
  } as VornTypedData;

  it("is accepted only from the wallet's own key, over the domain with its salt", async () => {
    const signature = await account.signTypedData(typedData as never);
    // Only the digits become capitals, the prefix stays. The signature is expected back exactly as
    // it was given, not in a normal form.
    const upper = `0x${signature.slice(2).toUpperCase()}`;
    expect(await requireValidVornSignature(typedData, account.address.toLowerCase(), upper)).toBe(upper);
    // Differs from the signed data in the salt alone, so it shows that the salt takes part in the
    // check.
    const unsalted = { ...typedData, domain: { ...typedData.domain, salt: `0x${'2'.repeat(64)}` as const } };
    // The three cases are another wallet, another salt, and a signature cut to 130 characters. The
    // last leaves 128 digits after the prefix, or 64 bytes, one short of the usual 65.
    for (const [data, wallet, given] of [
      [typedData, `0x${'5'.repeat(40)}`, signature],
      [unsalted, account.address, signature],
      [typedData, account.address, signature.slice(0, 130)],
    ] as const) {
      await expect(requireValidVornSignature(data, wallet, given)).rejects.toMatchObject({ code: 'INVALID_SIGNATURE' });
    }
  });

  it('has a time limit', async () => {
    vi.useFakeTimers();
    // The expectation is attached before the clock moves. Otherwise the promise would reject with
    // nobody listening, and the run would report an unhandled rejection.
    const signing = expect(withVornSigningTimeout(new Promise(() => undefined))).rejects.toMatchObject({
      code: 'SIGNING_TIMEOUT',
    });
    await vi.advanceTimersByTimeAsync(30_000);
    await signing;
  });
});

describe('an action', () => {
  afterEach(() => vi.useRealTimers());
  // The fake clock must be in place before the frame sets its first timer. The promise stays open
  // until fail is called, and the wallet object can be changed while an action runs.
  const start = (isPaying = false) => {
    vi.useFakeTimers();
    class Frame extends WorkflowFrame {
      protected override isPaymentInFlight = () => isPaying;
    }
    const wallet = { isSelected: true };
    const frame = new Frame({} as never, { isThere: () => true, isSelected: () => wallet.isSelected });
    let reject: (error: Error) => void = () => undefined;
    const promise = new Promise<undefined>((_, fail) => {
      reject = fail;
    });
    return { frame, wallet, promise, fail: (error: Error) => reject(error) };
  };

  it('runs alone, and releases the screen after a minute', async () => {
    const { frame, promise } = start();
    // Not awaited, since its work never ends in this test. The second action returns at once
    // without running.
    frame.runAction('quote-order', undefined, () => promise);
    const second = vi.fn();
    await frame.runAction('release-position', undefined, second);
    expect(second).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(60_000);
    // No scope was given for this action, so 'order' shows that the scope follows from the name of
    // the action.
    expect(frame.state).toMatchObject({
      action: undefined,
      error: { name: 'VornWorkflowTimeoutError' },
      errorScope: 'order',
    });
  });

  it("gets its full minute in addition to the time for a device's signature", async () => {
    const { frame, promise } = start();
    // Five minutes, far beyond the limit of one. At 300 seconds the action must still be alive and
    // sending; the limit then counts a full minute and strikes at 360 seconds.
    const signing = new Promise((resolve) => setTimeout(resolve, 300_000));
    const send = vi.fn(() => promise);
    frame.runAction('release-position', undefined, async (assertCurrent) => {
      await frame.waitForSignature(signing);
      assertCurrent();
      return send();
    });
    await vi.advanceTimersByTimeAsync(300_000);
    expect(send).toHaveBeenCalled();
    expect(frame.state).toMatchObject({ action: 'release-position', error: undefined });
    await vi.advanceTimersByTimeAsync(60_000);
    expect(frame.state.error?.name).toBe('VornWorkflowTimeoutError');
  });

  it('that pays reports no failure while the user reads the confirmation, but still reports its end', async () => {
    const { frame, promise, fail } = start(true);
    const payment = frame.runAction('pay-order', 'order', () => promise);
    // Twice the limit. The screen is free again, but no error appears, because the payment may
    // still succeed.
    await vi.advanceTimersByTimeAsync(120_000);
    expect(frame.state).toMatchObject({ action: undefined, error: undefined });
    // The real end of the payment arrives long after the release and must still reach the user.
    fail(new Error('The payment was sent back'));
    await payment;
    expect(frame.state).toMatchObject({ error: { message: 'The payment was sent back' }, errorAction: 'pay-order' });
  });

  it('that has not asked for its payment yet stops once the screen was released', async () => {
    const { frame } = start(true);
    const ask = vi.fn();
    const payment = frame.runAction('pay-order', 'order', async (assertCurrent) => {
      // One second more than the limit, so assertCurrent finds the action released and throws
      // before the payment is asked for. The time limit is then reported although a payment counts
      // as in flight.
      await new Promise((resolve) => setTimeout(resolve, 61_000));
      assertCurrent();
      return ask();
    });
    await vi.advanceTimersByTimeAsync(61_000);
    await payment;
    expect(ask).not.toHaveBeenCalled();
    expect(frame.state.error?.name).toBe('VornWorkflowTimeoutError');
  });

  it('without an outcome is not shown as a failure, and one of another wallet is not shown at all', async () => {
    const { frame, wallet } = start();
    const fail = (error: Error) => frame.runAction('pay-order', 'order', () => Promise.reject(error));
    // The transfer may still arrive, so the user gets a notice in place of an error.
    await fail(new VornTransactionPendingError(txHash));
    expect(frame.state).toMatchObject({
      error: undefined,
      notice: 'Transaction submitted and awaiting confirmation',
    });
    // The wallet is changed inside the action, just before it fails. The error belongs to a wallet
    // that is no longer shown, but the action itself must still end.
    await frame.runAction('quote-redemption', undefined, async () => {
      wallet.isSelected = false;
      throw new Error('too late');
    });
    expect(frame.state).toMatchObject({ action: undefined, error: undefined });
  });
});

describe('a workflow in progress', () => {
  afterEach(() => {
    vi.useRealTimers();
    simulatedPhone.restoreDefaults();
  });
  // The loading is replaced by a counter, so the tests see when a look would happen without any
  // request. The subscription stands for a screen that shows the workflow.
  const watch = (state: Partial<VornWorkflowState>) => {
    vi.useFakeTimers();
    const looks = vi.fn(async () => undefined);
    class Loader extends WorkflowLoader {
      override loadWorkflows = looks;
    }
    const wallet = { isSelected: true };
    const loader = new Loader({} as never, { isThere: () => true, isSelected: () => wallet.isSelected });
    const unsubscribe = loader.subscribe(() => undefined);
    loader.setState(state);
    return { looks, wallet, unsubscribe };
  };
  // Expires a minute from now and has no payment unless the test adds one.
  const order = (fields = {}) =>
    ({
      status: 'WAITING_PAYMENT',
      paymentLegs: [],
      expiresAt: new Date(Date.now() + 60_000).toISOString(),
      ...fields,
    }) as never;

  it('is polled every five seconds, but not while locked, in the background or on no screen', async () => {
    // With a payment hash the order waits for the chain, not for the user, which is what makes
    // polling worthwhile.
    const { looks, wallet, unsubscribe } = watch({ order: order({ paymentTxHash: txHash }) });
    // Starts from zero each time and tells whether at least one look fell within the span, not how
    // many.
    const countIn = async (ms: number) => {
      looks.mockClear();
      await vi.advanceTimersByTimeAsync(ms);
      return looks.mock.calls.length > 0;
    };
    // Nothing happens in the first 4.9 seconds; the next 0.2 seconds pass the mark of five.
    expect(await countIn(4_900)).toBe(false);
    expect(await countIn(200)).toBe(true);
    wallet.isSelected = false;
    expect(await countIn(20_000)).toBe(false);
    // Polling picks up by itself once the wallet is back, within one interval and without a new
    // subscription.
    wallet.isSelected = true;
    expect(await countIn(5_000)).toBe(true);
    simulatedPhone.set({ appPhase: 'background' });
    expect(await countIn(20_000)).toBe(false);
    simulatedPhone.set({ appPhase: 'active' });
    expect(await countIn(5_000)).toBe(true);
    // With its last subscriber gone, the loader must stop looking even though the order is still
    // open.
    unsubscribe();
    expect(await countIn(20_000)).toBe(false);
  });

  // Without a payment there is nothing to learn until the order expires after 60 seconds. The next
  // six seconds leave room for one interval of five.
  it('is not polled while only the user can continue, until it expires', async () => {
    const { looks } = watch({ order: order() });
    await vi.advanceTimersByTimeAsync(60_000);
    expect(looks).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(6_000);
    expect(looks).toHaveBeenCalled();
  });
});
