import { JsonRpcEngine } from '@nembra/json-rpc-engine';
import { KeyringTypes } from '@nembra/keyring-controller';
import { TransactionStatus } from '@nembra/transaction-controller';
import { expect, it, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import type { EngineMessenger, RunningEngine } from '~/core/Engine/types';
import { ReduxService } from '~/core/redux/ReduxService';
import { createStore } from '~/store/createStore';
import { jsonRpcRequest } from '~/util/jsonRpcRequest';
import { validateAddEthereumChainParams } from './chains/validateAddEthereumChainParams';
import { createSanitizationMiddleware } from './createSanitizationMiddleware';
import { getCallsStatus, getCapabilities, type SendCalls, type SendCallsHooks } from './eip5792';
import { dedupeAuxiliaryFundsRequiredAssets, processSendCalls } from './eip5792/processSendCalls';
import { sendTransaction } from './sendTransaction';

const reef = {
  chainId: '0X1E61',
  chainName: 'Reef',
  rpcUrls: ['ftp://reef.example', 'http://reef.example', 'https://reef.example/rpc'],
  blockExplorerUrls: ['http://scan.example', 'https://scan.example'],
  nativeCurrency: { name: 'Reef', symbol: 'REEF', decimals: 18 },
};

it('reads a network as a page describes it', () => {
  expect(validateAddEthereumChainParams([reef])).toEqual({
    chainId: '0x1e61',
    chainName: 'Reef',
    firstValidRPCUrl: 'https://reef.example/rpc',
    firstValidBlockExplorerUrl: 'https://scan.example',
    ticker: 'REEF',
  });
  const { nativeCurrency: _, blockExplorerUrls: __, ...bare } = { ...reef, rpcUrls: ['http://localhost:8545'] };
  expect(validateAddEthereumChainParams([bare])).toMatchObject({
    firstValidRPCUrl: 'http://localhost:8545',
    firstValidBlockExplorerUrl: null,
    ticker: 'ETH',
  });
});

it.each<[string, unknown, string]>([
  ['no record', [7], 'Expected single, object parameter. Received:\n[7]'],
  ['another key', [{ ...reef, origin: 'x' }], 'Unsupported keys:\norigin'],
  ['a padded chain id', [{ ...reef, chainId: '0x01' }], "hexadecimal string 'chainId'. Received:\n0x01"],
  ['chain 0', [{ ...reef, chainId: '0x0' }], "hexadecimal string 'chainId'. Received:\n0x0"],
  ['a chain id beyond counting', [{ ...reef, chainId: `0x${'f'.repeat(20)}` }], 'greater than max safe value'],
  ['an endpoint that all can read along', [{ ...reef, rpcUrls: ['http://localhost.example'] }], "'rpcUrls'"],
  ['no explorer in the list', [{ ...reef, blockExplorerUrls: [] }], 'Expected null or array with at least one'],
  ['an invisible name', [{ ...reef, chainName: '\u200b' }], "'chainName'"],
  ['other decimals', [{ ...reef, nativeCurrency: { symbol: 'R', decimals: 8 } }], 'Expected the number 18'],
  ['a long symbol', [{ ...reef, nativeCurrency: { symbol: 'REEFREE', decimals: 18 } }], 'Expected 1-6 character'],
])('refuses %s', (_name, params, message) => {
  expect(() => validateAddEthereumChainParams(params)).toThrow(message);
});

it('sends the name and the password of an address in a header', async () => {
  const fetched = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => Response.json({ result: '0x1' }));
  await jsonRpcRequest('https://me:p%40ss@node.example/rpc?key=1#x', 'eth_chainId');
  await jsonRpcRequest('https://me@node.example/rpc', 'eth_chainId');
  const [first, second] = fetched.mock.calls;
  expect([first?.[0], new Headers(first?.[1]?.headers).get('authorization')]).toEqual([
    'https://node.example/rpc?key=1',
    `Basic ${btoa('me:p@ss')}`,
  ]);
  expect(second?.[0]).toBe('https://me@node.example/rpc');
  fetched.mockResolvedValue(Response.json([1]));
  await expect(jsonRpcRequest('https://node.example', 'eth_chainId')).rejects.toThrow('returned non-object response.');
  fetched.mockRestore();
});

it.each<[unknown, unknown]>([
  [
    [{ to: '0xAB', value: '10', maxFeePerGas: '0x1', gas: 7, input: '0xFF' }, 'safe'],
    [{ to: '0xab', value: '0x10', gas: 7, input: '0xff' }, 'safe'],
  ],
  [
    [{ fromBlock: 'finalized', toBlock: 'Latest', topics: ['0xAA', null, ['0xBB']], blockHash: '0xCC' }],
    [{ fromBlock: 'finalized', toBlock: '0xlatest', topics: ['0xaa', null, ['0xBB']], blockHash: '0xcc' }],
  ],
  [
    ['0xAB', { to: '0xAB' }],
    ['0xAB', { to: '0xAB' }],
  ],
  [{ to: '0xAB' }, { to: '0xAB' }],
])('passes %j to a node as %j', async (params, sent) => {
  const engine = new JsonRpcEngine();
  engine.push(createSanitizationMiddleware(), (request, response, _next, end) => {
    response.result = request.params;
    end();
  });
  const { result } = await engine.respond({ id: 1, jsonrpc: '2.0', method: 'eth_call', params });
  expect(result).toEqual(sent);
});

const SITE = 'https://a.example';
const ME = `0x${'1'.repeat(40)}` as const;
const OTHER = `0x${'2'.repeat(40)}` as const;
const call = { to: OTHER, value: '0x1' } as const;
const funds = (amount: `0x${string}`, address: `0x${string}` = `0x${'a'.repeat(40)}`, standard = 'erc20') => ({
  auxiliaryFunds: { requiredAssets: [{ address, amount, standard }] },
});

type Calls = { support?: object; hooks?: Partial<SendCallsHooks>; keyringType?: string };

function setUpCalls({ support, hooks, keyringType = KeyringTypes.hd }: Calls = {}) {
  const batches = vi.fn(async ({ batchId }) => ({ batchId }));
  const single = vi.fn(async () => undefined);
  const transactions: object[] = [];
  const messenger = {
    call: (action: string) =>
      action === 'KeyringController:getState'
        ? { keyrings: [{ type: keyringType, accounts: [ME] }] }
        : { configuration: { chainId: '0x1' }, transactions, transactionBatches: [] },
    subscribe: () => {},
    unsubscribe: () => {},
  } as unknown as EngineMessenger;
  const process = (sendCalls: Partial<SendCalls>) =>
    processSendCalls(
      {
        getPermittedAccountsForOrigin: () => [ME],
        addTransaction: single,
        addTransactionBatch: batches,
        isAtomicBatchSupported: async () => (support ? [{ chainId: '0x1', isSupported: false, ...support }] : []),
        getDismissSmartAccountSuggestionEnabled: () => false,
        isAuxiliaryFundsSupported: () => false,
        bringInAsset: async () => true,
        validateSecurity: async () => undefined,
        ...hooks,
      },
      messenger,
      { version: '2.0.0', chainId: '0x1', calls: [call], ...sendCalls },
      { id: 1, jsonrpc: '2.0', method: 'wallet_sendCalls', networkClientId: 'mainnet', origin: SITE },
    );
  return { messenger, process, single, batches, transactions };
}

const unknownAsset = { isAuxiliaryFundsSupported: () => true, bringInAsset: async () => false };

it.each<{ name: string; sendCalls: Partial<SendCalls>; setUp?: Parameters<typeof setUpCalls>[0]; code: number }>([
  { name: 'another account', sendCalls: { from: OTHER }, code: 4100 },
  { name: 'another chain', sendCalls: { chainId: '0x89' }, code: 5710 },
  { name: 'a capability that must be there', sendCalls: { capabilities: { paymaster: {} } }, code: 5700 },
  { name: 'funds from elsewhere', sendCalls: { calls: [{ ...call, capabilities: funds('0x1') }] }, code: 5772 },
  {
    name: 'an asset that the wallet cannot get',
    sendCalls: { capabilities: funds('0x1') },
    setUp: { hooks: unknownAsset },
    code: 5771,
  },
  { name: 'all or nothing where it cannot be', sendCalls: { calls: [call, call], atomicRequired: true }, code: 5760 },
  {
    name: 'an upgrade that the user does not want',
    sendCalls: { calls: [call, call], atomicRequired: true },
    setUp: { support: {}, hooks: { getDismissSmartAccountSuggestionEnabled: () => true } },
    code: 5750,
  },
])('refuses calls with $name', async ({ sendCalls, setUp, code }) => {
  const { process, single, batches } = setUpCalls(setUp);
  await expect(process(sendCalls)).rejects.toMatchObject({ code });
  expect([single.mock.calls, batches.mock.calls]).toEqual([[], []]);
});

it('asks about the calls without an asset that the wallet cannot get, if the site allows it', async () => {
  const { process, single } = setUpCalls({ hooks: unknownAsset });
  await process({ capabilities: { auxiliaryFunds: { ...funds('0x1').auxiliaryFunds, optional: true } } });
  expect(single).toHaveBeenCalledOnce();
});

it('runs several calls as one if possible, and one by one only if the site allows it', async () => {
  const atomic = setUpCalls({ support: {} });
  await atomic.process({ calls: [call, call] });
  expect(atomic.batches).toHaveBeenCalledWith(expect.objectContaining({ disableHook: true, disableSequential: true }));
  const dismissed = setUpCalls({ support: {}, hooks: { getDismissSmartAccountSuggestionEnabled: () => true } });
  await dismissed.process({ calls: [call, call], capabilities: { paymaster: { optional: true } } });
  expect(dismissed.batches).toHaveBeenCalledWith(expect.objectContaining({ disable7702: true, from: ME }));
});

it('offers no atomic calls for a hardware account that was upgraded elsewhere, and runs them one by one', async () => {
  const support = { chainId: '0x1', delegationAddress: OTHER, isSupported: true } as const;
  const keyringType = KeyringTypes.ledger;
  const { batches, process } = setUpCalls({ support, keyringType });
  await process({ calls: [call, call] });
  expect(batches).toHaveBeenCalledWith(expect.objectContaining({ disable7702: true }));
  await expect(process({ calls: [call, call], atomicRequired: true })).rejects.toMatchObject({ code: 5760 });
  const hooks = {
    getDismissSmartAccountSuggestionEnabled: () => false,
    getKeyringType: () => keyringType,
    isAtomicBatchSupported: async () => [support],
    isAuxiliaryFundsSupported: () => false,
  };
  expect(await getCapabilities(hooks, ME, ['0x1'])).toEqual({});
});

it('stores calls under the id that the site has chosen, each once and apart from those of other sites', async () => {
  const { messenger, process, single, transactions } = setUpCalls();
  expect(await process({ id: 'order-7' })).toEqual({ id: 'order-7' });
  const [[, { batchId }]] = single.mock.calls as unknown as [[object, { batchId: string }]];
  transactions.push({ batchId, chainId: '0x1', origin: SITE, status: TransactionStatus.confirmed });
  await expect(process({ id: 'order-7' })).rejects.toMatchObject({ code: 5720 });
  expect(getCallsStatus(messenger, 'order-7', SITE)).toMatchObject({ id: 'order-7', status: 200 });
  expect(() => getCallsStatus(messenger, 'order-7', 'https://b.example')).toThrow('No matching bundle found');
});

it('lets a site ask again under its id after a refusal, but not while the first request is open', async () => {
  let refuse = (_error: Error) => {};
  const asked = vi.fn(
    (_params: object, _options: { batchId: string }) => new Promise((_, reject) => (refuse = reject)),
  );
  const { process } = setUpCalls({ hooks: { addTransaction: asked } });
  for (const _attempt of [1, 2]) {
    const answer = process({ id: 'order-8' });
    await expect(process({ id: 'order-8' })).rejects.toMatchObject({ code: 5720 });
    refuse(new Error('refused'));
    await expect(answer).rejects.toThrow('refused');
  }
  // The question must not look like the one that the user has already answered.
  const [first, second] = asked.mock.calls.map(([, { batchId }]) => batchId);
  expect(first).not.toBe(second);
});

it("adds up the calls' needs of one asset", () => {
  const upper = `0x${'A'.repeat(40)}` as const;
  const sendCalls = { version: '2.0.0', chainId: '0x1', calls: [{ capabilities: funds('0x2', upper) }] } as SendCalls;
  expect(dedupeAuxiliaryFundsRequiredAssets({ ...sendCalls, capabilities: funds('0x1') })).toEqual([
    { address: `0x${'a'.repeat(40)}`, amount: '0x3', standard: 'erc20' },
  ]);
  expect(dedupeAuxiliaryFundsRequiredAssets({ ...sendCalls, calls: [call] })).toBeUndefined();
});

const { confirmed, failed, submitted, dropped, unapproved } = TransactionStatus;
/** The speed-up of the first call. */
const spedUp = (status: TransactionStatus) => ({ status, type: 'retry', txParams: { nonce: '0x0' } });
const step = (place: number, status: TransactionStatus) => ({ status, batchStep: { step: place, count: 2 } });
it.each([
  { records: [{ status: confirmed }], status: 200, atomic: true },
  { records: [{ status: failed }], status: 400, atomic: true },
  { records: [{ status: failed, hash: '0x1' }], status: 500, atomic: true },
  { records: [{ status: unapproved }], status: 100, atomic: true },
  { records: [step(1, submitted)], status: 100, atomic: false },
  { records: [step(1, confirmed)], status: 600, atomic: false },
  { records: [step(1, failed)], status: 400, atomic: false },
  { records: [step(1, submitted), step(2, failed)], status: 100, atomic: false },
  { records: [step(1, confirmed), step(2, dropped)], status: 600, atomic: false },
  { records: [step(1, confirmed), step(2, confirmed)], status: 200, atomic: false },
  // The history no longer has the first call.
  { records: [step(2, confirmed)], status: 200, atomic: false },
  { records: [{ status: submitted }, spedUp(submitted)], status: 100, atomic: true },
  { records: [{ status: dropped }, spedUp(confirmed)], status: 200, atomic: true },
  { records: [{ status: confirmed }, spedUp(dropped)], status: 200, atomic: true },
  { records: [{ status: dropped }, spedUp(dropped)], status: 500, atomic: true },
])('reports $records as $status', ({ records, status, atomic }) => {
  const transactions = records.map((record, nonce) => ({
    txParams: { nonce: `0x${nonce}` },
    ...record,
    batchId: '0x1',
    chainId: '0x1',
    origin: 'https://a.example',
  }));
  const messenger = { call: () => ({ transactions, transactionBatches: [] }) } as unknown as EngineMessenger;
  expect(getCallsStatus(messenger, '0x1')).toMatchObject({ status, atomic });
  expect(() => getCallsStatus(messenger, '0x1', 'https://b.example')).toThrow('No matching bundle found');
});

it("sends every call of a page's own transaction on Tempo, and screens them together", async () => {
  ReduxService.store = createStore();
  const addTransactionBatch = vi.fn(async () => ({ batchId: '0xb' }));
  const context = {
    KeyringController: { getKeyringForAccount: async () => ({ type: KeyringTypes.hd }) },
    NetworkController: { getNetworkConfigurationByNetworkClientId: () => ({ chainId: '0x1079' }) },
    PreferencesController: { state: { securityAlertsEnabled: false } },
    TransactionController: { addTransactionBatch, getTransactions: () => [{ id: '1', hash: '0xab' }] },
  };
  EngineHolder.hold({ context } as unknown as RunningEngine);
  const params = [{ from: ME, type: '0x76', calls: [call, { to: ME }] }];
  const request = { id: 1, jsonrpc: '2.0', method: 'eth_sendTransaction', networkClientId: 'tempo', params } as const;
  expect(await sendTransaction(request, { origin: SITE, analytics: {}, check: () => {} })).toBe('0xab');
  EngineHolder.hold(undefined);
  expect(addTransactionBatch).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({
      origin: SITE,
      securityAlertId: expect.any(String),
      transactions: [{ params: call }, { params: { to: ME } }],
      validateSecurity: expect.any(Function),
    }),
  );
});
