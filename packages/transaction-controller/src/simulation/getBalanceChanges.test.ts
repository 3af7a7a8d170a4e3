/*
 * Checks the balance simulation from request to result, with `fetch` replaced by a queue of
 * prepared responses. Most cases first supply a trace with logs, then one response per token
 * contract that holds the balance before, the transaction itself and the balance after. The order
 * of the responses therefore has to match the order in which the code sends its requests. The
 * request bodies are recorded too, so that a test can check how many simulations ran and which
 * balance was overridden.
 */
import type { Hex } from '@nembra/primitives';
import { toHex } from '@nembra/primitives';
import {
  encodeAbiParameters,
  encodeEventTopics,
  encodeFunctionData,
  erc20Abi,
  erc721Abi,
  pad,
  parseAbi,
  parseAbiParameters,
  toHex as toWord,
} from 'viem';
import { afterEach, expect, it, vi } from 'vitest';
import { createRecord, playNeighbours, RECIPIENT, SENDER } from '../testSetUp';
import { getBalanceChanges } from './getBalanceChanges';
import type { SimulatedLog, SimulationResponse } from './simulateTransactions';

const TOKEN = '0x3333333333333333333333333333333333333333';
const ITEMS = '0x4444444444444444444444444444444444444444';
/**
 * Pads to 32 bytes, which is how the ABI encodes a single number or address. One helper can thus
 * stand for a `balanceOf` amount and for an `ownerOf` answer.
 */
const word = (value: bigint): Hex => pad(toWord(value));

const tokenSent: SimulatedLog = {
  address: TOKEN,
  topics: encodeEventTopics({ abi: erc20Abi, eventName: 'Transfer', args: { from: SENDER, to: RECIPIENT } }) as Hex[],
  data: encodeAbiParameters([{ type: 'uint256' }], [5n]),
};
const itemBurned: SimulatedLog = {
  address: ITEMS,
  topics: encodeEventTopics({
    abi: erc721Abi,
    eventName: 'Transfer',
    args: { from: SENDER, to: `0x${'0'.repeat(40)}`, tokenId: 7n },
  }) as Hex[],
  data: '0x',
};

/** Runs a simulation whose service returns these responses in order. */
async function simulate(
  responses: (SimulationResponse | Error)[],
  {
    balance = 10n ** 18n,
    from = SENDER,
    call = {},
    otherAddress = RECIPIENT,
  }: { balance?: bigint; from?: Hex; call?: { to?: Hex; data?: Hex }; otherAddress?: Hex } = {},
) {
  const bodies: { transactions: object[]; overrides?: object }[] = [];
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (_url, init) => {
    bodies.push(JSON.parse(String(init?.body)));
    const response = responses.shift();
    // An `Error` in the list plays a failing connection. A request beyond the end of the list is
    // rejected as well, so an unexpected extra simulation shows up as a failure.
    if (!response || response instanceof Error) throw response;
    return Response.json(response);
  });
  const { messenger, root } = playNeighbours({ answers: { eth_getBalance: toHex(balance) } });
  const accounts = { sender: { address: from }, other: { address: otherAddress } };
  root.answer({ 'AccountsController:getState': () => ({ internalAccounts: { accounts } }) as never });
  // These defaults need 10 * 2 = 20 wei for gas and 100 wei for the value, 120 in all. `call`
  // comes last, so a test can add a recipient and data without changing that sum.
  const { txParams } = createRecord({ txParams: { from, value: '0x64', gas: '0xa', maxFeePerGas: '0x2', ...call } });
  const getSimulationConfig = () => ({ url: 'https://simulation.test' });
  const request = { chainId: '0x1', networkClientId: 'mainnet', messenger, getSimulationConfig, txParams } as const;
  return { ...(await getBalanceChanges(request)), bodies };
}

// Each call of `simulate` puts a spy on the global `fetch` that is bound to its own response list.
// Without the restore, a spent list would stay in place after its test.
afterEach(() => {
  vi.restoreAllMocks();
});

/**
 * The traced value equals the `0x64` of the default parameters. Passing `logs` or `calls` adds to
 * this root call, and a field of the same name replaces its default.
 */
const trace = (fields: object = {}) =>
  ({
    callTrace: { from: SENDER, to: RECIPIENT, value: '0x64', ...fields },
  }) as SimulationResponse['transactions'][number];

it('reports what leaves although an item was burned, whatever the case of the address', async () => {
  const from = '0xf39Fd6e51aad88F6F4ce6aB8827279cffFb92266';
  // The first response answers the traced run. The second belongs to the token and the third to
  // the item contract, in the order of their logs. In both, the empty middle entry is the result
  // of the transaction itself.
  const { simulationData, bodies } = await simulate(
    [
      { transactions: [trace({ logs: [tokenSent, itemBurned] })] },
      { transactions: [{ return: word(20n) }, {}, { return: word(15n) }] },
      { transactions: [{ return: word(BigInt(SENDER)) }, {}, { error: 'execution reverted', return: '0x' }] },
    ],
    { from },
  );
  expect(simulationData.nativeBalanceChange).toMatchObject({ difference: '0x64', isDecrease: true });
  expect(simulationData.tokenBalanceChanges).toEqual([
    {
      address: TOKEN,
      standard: 'erc20',
      previousBalance: '0x14',
      newBalance: '0xf',
      difference: '0x5',
      isDecrease: true,
    },
    {
      address: ITEMS,
      standard: 'erc721',
      id: '0x7',
      previousBalance: '0x1',
      newBalance: '0x0',
      difference: '0x1',
      isDecrease: true,
    },
  ]);
  // One traced run and one run for each of the two contracts.
  expect(bodies).toHaveLength(3);
});

const moved = (from: Hex, to: Hex, amount: bigint): SimulatedLog => ({
  address: TOKEN,
  topics: encodeEventTopics({ abi: erc20Abi, eventName: 'Transfer', args: { from, to } }) as Hex[],
  data: word(amount),
});
const sent = (amount: bigint) => moved(SENDER, RECIPIENT, amount);
const received = (amount: bigint) => moved(RECIPIENT, SENDER, amount);

// The balance before is 10,000 in each case. With the fee, 600 are gone though 500 are logged, and
// the full loss is told. With the first rebase, 130 arrive but only the logged 100 are told. The
// hidden gain nets 1 in the logs while the balance grows by 19,000, so the size of the single
// moves must not widen the tolerance. Cases without `told` have to fail.
it.each([
  { name: 'a fee that the token does not log', logs: [sent(500n)], after: 9_400n, told: -600n },
  { name: 'a rebase on the way', logs: [received(100n)], after: 10_130n, told: 100n },
  { name: 'a rebase before everything leaves', logs: [sent(10_030n)], after: 0n, told: -10_030n },
  {
    name: 'a gain hidden among large moves',
    logs: [received(10n ** 6n + 1n), sent(10n ** 6n)],
    after: 29_000n,
  },
  { name: 'far more than the logs give', logs: [received(1n)], after: 13_000n },
  { name: 'no change where the logs take much', logs: [sent(5_000n)], after: 10_000n },
])('with $name, the reported change is $told', async ({ logs, after, told }) => {
  const { simulationData } = await simulate([
    { transactions: [trace({ logs })] },
    { transactions: [{ return: word(10_000n) }, {}, { return: word(after) }] },
  ]);
  const [change] = simulationData.tokenBalanceChanges;
  // Puts the sign back on the difference. Without a change the expression is undefined, which
  // equals the missing `told` of the failing cases.
  expect(change && BigInt(change.difference) * (change.isDecrease ? -1n : 1n)).toBe(told);
  expect(simulationData.error?.code).toBe(told ? undefined : 'simulation-failed');
});

// The trace has no logs, so only the call data reveals which contract to query. The balance falls
// from 10 to 3, hence the difference of 7.
it('reads the balance of a token that is paid without a log', async () => {
  const data = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [RECIPIENT, 7n] });
  const { simulationData } = await simulate(
    [{ transactions: [trace()] }, { transactions: [{ return: word(10n) }, {}, { return: word(3n) }] }],
    { call: { to: TOKEN, data } },
  );
  expect(simulationData.tokenBalanceChanges).toMatchObject([{ address: TOKEN, difference: '0x7', isDecrease: true }]);
});

// Both events differ from the usual layouts. The first has only its signature as a topic and keeps
// the addresses and the id in the data. The second has an id as well as an amount: 50 - 30 = 20
// remain. The results are an owner in the first case and a balance in the second.
it.each([
  {
    name: 'an old collection, whose logs index nothing',
    topics: tokenSent.topics.slice(0, 1),
    data: encodeAbiParameters(parseAbiParameters('address, address, uint256'), [SENDER, RECIPIENT, 7n]),
    results: [SENDER, RECIPIENT],
  },
  {
    name: 'a contract that keeps many tokens',
    topics: encodeEventTopics({
      abi: parseAbi(['event Transfer(address, address indexed, address indexed, uint256 indexed, uint256)']),
      args: [SENDER, RECIPIENT, 7n],
    }) as Hex[],
    data: encodeAbiParameters(parseAbiParameters('address, uint256'), [RECIPIENT, 30n]),
    results: [toHex(50), toHex(20)],
  },
] as const)('notices what leaves $name', async ({ data, results, topics }) => {
  const [before, after] = results.map((result) => ({ return: word(BigInt(result)) }));
  const { simulationData } = await simulate([
    { transactions: [trace({ logs: [{ address: ITEMS, topics, data }] })] },
    { transactions: [before!, {}, after!] },
  ]);
  expect(simulationData.tokenBalanceChanges).toMatchObject([{ address: ITEMS, id: '0x7', isDecrease: true }]);
});

// The sender is only the operator of the batch and neither gives nor receives anything, so no
// balance query follows and one response is enough. The move of 3 from the thief to the recipient
// is left out because the thief is not one of the user's accounts.
it("names the tokens that leave another of the user's accounts, whichever call takes them", async () => {
  const [owner, thief] = ['0x70997970C51812dc3A010C7d01b50e0d17dc79C8', `0x${'5'.repeat(40)}`] as const;
  const itemsTaken: SimulatedLog = {
    address: ITEMS,
    topics: encodeEventTopics({
      abi: parseAbi(['event TransferBatch(address indexed, address indexed, address indexed, uint256[], uint256[])']),
      args: [SENDER, owner, thief],
    }) as Hex[],
    data: encodeAbiParameters(
      [{ type: 'uint256[]' }, { type: 'uint256[]' }],
      [
        [7n, 8n],
        [1n, 20n],
      ],
    ),
  };
  const logs = [moved(owner, thief, 25n), moved(thief, RECIPIENT, 3n), itemsTaken];
  const { simulationData } = await simulate([{ transactions: [trace({ logs })] }], { otherAddress: owner });
  const taken = { owner: owner.toLowerCase(), recipient: thief };
  expect(simulationData).toMatchObject({
    tokenBalanceChanges: [],
    takenTokens: [
      { ...taken, address: TOKEN, standard: 'erc20', amount: '0x19' },
      { ...taken, address: ITEMS, standard: 'erc1155', id: '0x7', amount: '0x1' },
      { ...taken, address: ITEMS, standard: 'erc1155', id: '0x8', amount: '0x14' },
    ],
  });
});

// The boundary is exact: 120 wei suffice and cause no override, while 119 are replaced by the full
// 120, not increased by it.
it.each([
  { balance: 119n, overrides: { [SENDER]: { balance: toHex(120) } } },
  { balance: 120n, overrides: undefined },
])('gives a sender with $balance wei the rest of the 120 that are needed', async ({ balance, overrides }) => {
  const { bodies } = await simulate([{ transactions: [trace()] }], { balance });
  expect(bodies).toHaveLength(1);
  expect(bodies[0]?.overrides).toEqual(overrides);
});

// The root call sends 100 and an inner call returns 10, which leaves 90. The failed call moves
// nothing, but its error is still listed. A delegate call repeats the value of its parent without
// moving it, so counting it would give 190.
it('counts only the calls that were not reverted', async () => {
  const calls = [
    { from: RECIPIENT, to: SENDER, value: '0xa' },
    { from: SENDER, to: RECIPIENT, value: '0xff', error: 'out of gas' },
    { from: SENDER, to: RECIPIENT, value: '0x64', type: 'DELEGATECALL' },
  ];
  const { simulationData } = await simulate([{ transactions: [trace({ calls })] }]);
  expect(simulationData.nativeBalanceChange?.difference).toBe(toHex(100 - 10));
  expect(simulationData.callTraceErrors).toEqual(['out of gas']);
});

// The second case succeeds in the traced run and fails between the balance queries, so the 10 that
// seem to be missing afterwards must not be reported. The last case has two results where three
// were asked for.
it.each([
  {
    name: 'a reverted transaction',
    responses: [{ transactions: [{ error: 'execution reverted: no' }] }],
    code: 'reverted',
  },
  {
    name: 'a transaction that fails only between the questions',
    responses: [
      { transactions: [trace({ logs: [tokenSent] })] },
      { transactions: [{ return: word(20n) }, { error: 'out of gas' }, { return: word(10n) }] },
    ],
    code: 'simulation-failed',
  },
  { name: 'a service that is down', responses: [new Error('down')], code: 'simulation-failed' },
  {
    name: 'an answer that is too short',
    responses: [{ transactions: [trace({ logs: [tokenSent] })] }, { transactions: [{}, {}] }],
    code: 'invalid-response',
  },
])('reports $name', async ({ responses, code }) => {
  const { simulationData } = await simulate(responses as (SimulationResponse | Error)[]);
  expect(simulationData).toMatchObject({ error: { code }, tokenBalanceChanges: [] });
});
