/*
 * Checks which simulated payments refuseHiddenLosses and tryOnceMore let through. Each case lists
 * calls together with the logs or error that their simulation shall show, and createPayment turns
 * them into a payment whose messenger answers from a fixed table. No node or simulation service is
 * involved. The numbers hang together: the payment costs 100 units, the account holds 100 by
 * default, and the approvals are for 100.
 */
import { type Hex, PERMIT2_ADDRESS } from '@nembra/primitives';
import { VigiloChainNotSupportedError } from '@nembra/vigilo-api-service';
import { encodeFunctionData, erc20Abi, pad, parseAbi, toEventSelector, toHex } from 'viem';
import { expect, it } from 'vitest';
import { refuseHiddenLosses, tryOnceMore } from './tryPayment';

const from = '0x00000000000000000000000000000000000000a1';
const token = '0x00000000000000000000000000000000000000b1';
/** The chain's coin as a token. */
const coin = '0x3600000000000000000000000000000000000000';
const savings = '0x00000000000000000000000000000000000000b2' as const;
const provider = '0x00000000000000000000000000000000000000c1';

/**
 * A token's log of a transfer from the account to the provider, as a simulation reports it.
 */
const payment = (address: Hex, amount: bigint) => ({
  address,
  topics: [toEventSelector('Transfer(address,address,uint256)'), pad(from), pad(provider)],
  data: toHex(amount, { size: 32 }),
});
/**
 * Sends no coins, so its log alone makes it count as a call that pays.
 */
const paid = { to: provider, data: '0x12345678', logs: [payment(token, 100n)] } as const;
/**
 * Without logs it would be refused as paying nothing, but a call with an error is exempt from that
 * check and is reported as a failure instead.
 */
const failing = { ...paid, logs: [], error: 'execution reverted' } as const;
const approval = {
  to: token,
  data: encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args: [provider, 100n] }),
  logs: [],
} as const;
/** An allowance that Permit2 keeps. */
const shared = {
  to: PERMIT2_ADDRESS,
  data: encodeFunctionData({
    abi: parseAbi(['function approve(address,address,uint160,uint48)']),
    args: [token, provider, 100n, 4_102_444_800],
  }),
  logs: [],
} as const;
/**
 * Neither pays nor approves the paid token, and leaves no log. That combination is what has to be
 * refused.
 */
const loan = {
  to: savings,
  data: encodeFunctionData({ abi: parseAbi(['function approveDelegation(address,uint256)']), args: [provider, 1n] }),
  logs: [],
} as const;

// Rows without a refusal must pass. A failing call is excused only if the money has yet to come or
// the balance is below the cost, as 99 is below 100. With 99 left of an allowance of 100, just 1
// was used, far from nearly all.
it.each([
  { name: 'pays', calls: [approval, paid] },
  { name: 'pays with a coin that is a token too', calls: [{ ...paid, logs: [payment(coin, 100n)] }] },
  { name: 'would fail as the money is still to come', calls: [failing], isUnfunded: true },
  { name: 'would fail as the account has too little', calls: [failing], held: '99' },
  { name: 'may take savings in a minute', calls: [approval, { ...failing, to: savings }, paid], refusal: 'would fail' },
  { name: 'is on a chain without trials', calls: [paid], failure: new VigiloChainNotSupportedError('0x1') },
  { name: 'also takes savings', calls: [paid, { ...paid, logs: [payment(savings, 1n)] }], refusal: 'simulated loss' },
  { name: 'leaves an allowance for later', calls: [approval, paid], left: 99, refusal: 'does not need' },
  { name: 'uses up an allowance at Permit2', calls: [shared, paid] },
  { name: 'leaves one at Permit2', calls: [shared, paid], left: 99, refusal: 'does not need' },
  { name: 'also lets the provider borrow', calls: [loan, paid], refusal: 'pays nothing' },
  { name: 'cannot be tried out', calls: [paid], failure: new Error('Too much to answer'), refusal: 'Too much' },
])('a payment that $name is refused for: $refusal', async ({ refusal, ...row }) => {
  const check = refuseHiddenLosses(createPayment(row));
  if (refusal) await expect(check).rejects.toThrow(refusal);
  else await expect(check).resolves.toBeUndefined();
});

it("after the user's approval no call may fail, even if the money was missing before", async () => {
  // The same payment passes in the table above, because refuseHiddenLosses heeds isUnfunded and
  // tryOnceMore does not.
  await expect(tryOnceMore(createPayment({ calls: [failing], isUnfunded: true }))).rejects.toThrow('would fail');
  await expect(tryOnceMore(createPayment({ calls: [approval, paid] }))).resolves.toBeUndefined();
  const failure = new VigiloChainNotSupportedError('0x1');
  await expect(tryOnceMore(createPayment({ calls: [paid], failure }))).resolves.toBeUndefined();
});

/**
 * The logs and the error are not part of a real call; createPayment moves them into the
 * simulation's answer.
 */
type Call = { to: Hex; data: Hex; logs: readonly object[]; error?: string };
/**
 * held is the account's balance of the paid token, and left is what an allowance query reports
 * after the calls.
 */
type Row = {
  calls: readonly Call[];
  held?: string;
  left?: number;
  failure?: Error;
  isUnfunded?: boolean;
};

/** A payment of 100 units; `logs` show what its calls take. */
function createPayment({ held = '100', calls, failure, isUnfunded, left = 0 }: Row) {
  // One result for each call, in the same order, since findFailure matches them by position.
  const results = calls.map(({ error, logs }) => ({ callTrace: { logs }, ...(error && { error }) }));
  const answers: Record<string, (chainId: Hex, request: { transactions: { to?: Hex }[] }) => unknown> = {
    'RemoteFeatureFlagController:getState': () => ({ remoteFeatureFlags: {} }),
    'TransactionPayController:getServices': () => ({ isAllowedContract: () => true }),
    'VigiloApiService:simulateTransactions': async (_, { transactions }) => {
      // Thrown inside an async function, so it arrives as a rejected promise, as from a real
      // service.
      if (failure) throw failure;
      // Whatever follows the payment's calls is an allowance query. This holds only while no
      // funding calls are put in front.
      const looks = transactions.slice(results.length).map(({ to }) => {
        // Permit2 also returns two times, and the token knows nothing of its allowances.
        const isKept = !calls.includes(shared) || to === PERMIT2_ADDRESS;
        // Permit2's answer is three words long: the amount, then 64 bytes of zeros. Reading it
        // whole instead of its first word would give a wrong amount.
        return { return: toHex(isKept ? left : 0, { size: 32 }) + (to === PERMIT2_ADDRESS ? '00'.repeat(64) : '') };
      });
      return { transactions: [...results, ...looks] };
    },
  };
  return {
    calls,
    isUnfunded,
    messenger: { call: (action: string, ...args: [Hex, never]) => answers[action]?.(...args) } as never,
    paid: { human: '100', raw: '100' },
    request: { from, sourceBalanceRaw: held, sourceChainId: '0x1', sourceTokenAddress: token } as never,
    service: 'relay',
    transaction: { txParams: { from } } as never,
  } as const;
}
