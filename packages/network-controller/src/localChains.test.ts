/*
 * Tests the NetworkController over HTTP against chains that run on this machine. One world serves
 * all tests, while setUp builds a new messenger and controller for each of them. Tests change the
 * scenario of the world to make nodes fail, then watch the answers and the status in the
 * controller's state. Since the world is shared, the scenario is reset before each test, and tests
 * compare differences instead of totals.
 */
import type { ConnectivityControllerEvents } from '@nembra/connectivity-controller';
import {
  getDefaultNetworkControllerState,
  type NetworkClient,
  NetworkController,
  type NetworkControllerActions,
  type NetworkControllerEvents,
  type NetworkControllerMessenger,
  type NetworkControllerOptions,
  NetworkStatus,
  noteBalance,
  sumArrivals,
} from '@nembra/network-controller';
import { ZERO_ADDRESS } from '@nembra/primitives';
import type {
  RemoteFeatureFlagControllerActions,
  RemoteFeatureFlagControllerEvents,
  RemoteFeatureFlagControllerState,
} from '@nembra/remote-feature-flag-controller';
import { TEST_MNEMONIC, TestRootMessenger } from '@nembra/test-kit';
import { connectToChain, controlWorld, type LocalWorld, startLocalWorld } from 'local-world';
import { mnemonicToAccount } from 'viem/accounts';
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';

let world: LocalWorld;
const controllers: NetworkController[] = [];

beforeAll(async () => {
  world = await startLocalWorld({ blocks: 'instant' });
  // A chain starts with its first request, which takes longer than the clients' time limit.
  await Promise.all(['1', '8453', '31337'].map(warmUp));
});
afterAll(() => world.stop());
// A test that fails halfway does not reach its own reset, and would leave its scenario to the next
// one.
beforeEach(() => setScenario('normal'));
afterEach(() => {
  // splice empties the list while handing over its items, so no controller is destroyed again
  // after a later test.
  for (const controller of controllers.splice(0)) controller.destroy();
});

const warmUp = (network: string) =>
  fetch(`${world.url}/chains/${network}`, { method: 'POST', body: '{"jsonrpc":"2.0","id":1,"method":"eth_chainId"}' });

const setScenario = (scenario: string, network?: string) =>
  controlWorld(world.url).setChainScenario({ scenario, network });

const countRequests = async () => (await controlWorld(world.url).readRequests('chains')).length;

const flagsState = (flags: Record<string, boolean>): RemoteFeatureFlagControllerState => ({
  remoteFeatureFlags: flags,
  cacheTimestamp: 0,
});

/**
 * Short delays let a test go through failure and recovery without long waits.
 */
const rpcServiceOptions = {
  retryDelaysMs: [10],
  policyOptions: { maxConsecutiveFailures: 4, circuitBreakDurationMs: 100 },
};

/**
 * The given options come last, so a test can replace any default, such as the limits for requests.
 * The flags are answered before the controller is built, so it can read them from the start.
 */
function setUp({
  flags = {},
  ...options
}: Partial<NetworkControllerOptions> & { flags?: Record<string, boolean> } = {}) {
  const root = new TestRootMessenger<
    NetworkControllerActions | RemoteFeatureFlagControllerActions,
    ConnectivityControllerEvents | NetworkControllerEvents | RemoteFeatureFlagControllerEvents
  >();
  root.answer({ 'RemoteFeatureFlagController:getState': () => flagsState(flags) });
  // The braces without a dollar sign stay in the text as placeholders. Filled for mainnet, the
  // path becomes /chains/mainnet/v3/test-key.
  const nodeUrlForm = `${world.url}/chains/{network}/v3/{key}`;
  const controller = new NetworkController({
    messenger: root.createChild('NetworkController', {
      actions: ['RemoteFeatureFlagController:getState'],
      events: ['ConnectivityController:stateChange', 'RemoteFeatureFlagController:stateChange'],
    }) as unknown as NetworkControllerMessenger,
    nodaraProjectId: 'test-key',
    nodeUrlForm,
    getRpcServiceOptions: () => rpcServiceOptions,
    ...options,
  });
  controllers.push(controller);
  controller.init();
  return { root, controller, mainnet: controller.getNetworkClientById('mainnet') };
}

/**
 * The payment below is sent from this same account, so it must lower this balance.
 */
const getBalance = { method: 'eth_getBalance', params: ['0xf39Fd6e51aad88F6F4ce6aB8827279cffFb92266', 'latest'] };

/** The hash is returned shortly before the block is made, and later on a busy machine. */
const waitForReceipt = ({ provider }: NetworkClient, hash: unknown) =>
  vi.waitFor(async () => {
    const receipt = await provider.request({ method: 'eth_getTransactionReceipt', params: [hash] });
    // The node answers null until the transaction is in a block. Throwing makes waitFor ask again.
    if (!receipt) throw new Error('It is not in a block yet');
    return receipt;
  }, 30_000);

it('reads a network’s features, and keeps its provider across a switch', async () => {
  const { root, controller } = setUp();
  const unblocked = vi.fn();
  root.subscribe('NetworkController:nodaraIsUnblocked', unblocked);
  // Taken before the switch and used again after it: callers keep this object, so it must follow
  // the selection.
  const provider = controller.getSelectedNetworkClient()?.provider;
  expect(await provider?.request({ method: 'eth_chainId' })).toBe('0x1');

  await controller.setActiveNetwork('base-mainnet');
  // This method answers with a decimal string, unlike eth_chainId, which gives 8453 as 0x2105.
  expect(await provider?.request({ method: 'net_version' })).toBe('8453');
  expect(controller.state.networksMetadata['base-mainnet']).toEqual({
    status: NetworkStatus.Available,
    EIPS: { 1559: true },
  });
  expect(unblocked).toHaveBeenCalledOnce();
});

it('shares one request for equal reads in one block, and sends a new one after a payment', async () => {
  const { mainnet } = setUp();
  // The warm-up requests went to the same chains, so only the difference is compared.
  const requestsBefore = await countRequests();
  const [balance] = await Promise.all([1, 2, 3].map(() => mainnet.provider.request<string>(getBalance)));
  expect(await mainnet.provider.request(getBalance)).toBe(balance);
  // Three reads at once and a fourth after them cost two requests together. Without sharing, there
  // would be at least four.
  expect((await countRequests()) - requestsBefore).toBe(2);

  // The node signs this payment of 10^18 wei, one ether, with a key that it holds itself.
  const hash = await mainnet.provider.request({
    method: 'eth_sendTransaction',
    params: [{ from: getBalance.params[0], to: `0x${'1'.repeat(40)}`, value: '0xde0b6b3a7640000' }],
  });
  // Until the payment is in a block, the old balance is still the right answer, and the comparison
  // below would fail.
  await waitForReceipt(mainnet, hash);
  expect(BigInt(await mainnet.provider.request<string>(getBalance))).toBeLessThan(BigInt(balance as string));
});

it.each([
  { scenario: 'failing', reason: 'non_successful_http_status' },
  { scenario: 'silent', reason: 'timed_out' },
  { scenario: 'down', reason: 'connection_reset' },
])(
  'marks a node as unavailable that is $scenario, and as available when it answers again',
  async ({ scenario, reason }) => {
    // The silent node needs this limit most, because it never refuses a request and only a timeout
    // ends the wait.
    const { controller, mainnet } = setUp({ getRpcServiceOptions: () => ({ ...rpcServiceOptions, timeoutMs: 1_000 }) });
    await setScenario(scenario);
    const startedAt = Date.now();
    await expect(mainnet.provider.request({ method: 'eth_gasPrice' })).rejects.toMatchObject({ reason });
    // Without its own time limit, a request takes ten seconds.
    expect(Date.now() - startedAt).toBeLessThan(6_000);
    // The status can change after the request has failed, so it is awaited. getStatusOfFailure
    // also gives Unknown, not Unavailable, for errors without a code or with the internal one.
    await vi.waitFor(
      () => expect(controller.state.networksMetadata.mainnet?.status).toBe(NetworkStatus.Unknown),
      30_000,
    );

    await setScenario('normal');
    // The first requests can still be refused while the client pauses after the failures, so this
    // repeats until one succeeds.
    await vi.waitFor(() => mainnet.provider.request({ method: 'eth_gasPrice' }), 30_000);
    await vi.waitFor(
      () => expect(controller.state.networksMetadata.mainnet?.status).toBe(NetworkStatus.Available),
      30_000,
    );
  },
);

it('treats a payment as sent when the first attempt got no answer', async () => {
  let isAnswerLost = true;
  const fetchFunction = async (url: string, init?: RequestInit) => {
    // The request reaches the node before its answer is dropped. The payment is therefore already
    // known there when the client tries again.
    const response = await fetch(url, init);
    if (!isAnswerLost || !String(init?.body).includes('eth_sendRawTransaction')) return response;
    isAnswerLost = false;
    // fetch rejects with a TypeError when a connection breaks, so the client sees an ordinary
    // network failure.
    throw new TypeError('Network request failed');
  };
  const { mainnet } = setUp({ getRpcServiceOptions: () => ({ fetchFunction, retryDelaysMs: [10] }) });
  const account = mnemonicToAccount(TEST_MNEMONIC, { addressIndex: 1 });
  const nonce = await mainnet.provider.request<string>({
    method: 'eth_getTransactionCount',
    params: [account.address, 'latest'],
  });
  // A plain transfer uses 21,000 gas. At the highest fee of 100 gwei this costs at most 0.0021
  // ether.
  const rawTransaction = await account.signTransaction({
    chainId: 1,
    nonce: Number(nonce),
    to: account.address,
    gas: 21_000n,
    maxFeePerGas: 100_000_000_000n,
  });
  const sent = { method: 'eth_sendRawTransaction', params: [rawTransaction] };
  const hash = await mainnet.provider.request(sent);
  expect(await waitForReceipt(mainnet, hash)).toMatchObject({ status: '0x1' });
  // This time no answer was lost, so the node's refusal of the repeated payment must reach the
  // caller and not count as success.
  await expect(mainnet.provider.request(sent)).rejects.toMatchObject({ code: expect.any(Number) });
});

it('uses the failover endpoint while the flag is on', async () => {
  const { root, mainnet } = setUp({ failoverUrls: { mainnet: [`${world.url}/chains/1`] } });
  await setScenario('down');
  // The flag is off at first, so the failover endpoint stays unused although it is configured.
  await expect(mainnet.provider.request({ method: 'eth_gasPrice' })).rejects.toThrow('gave no answer');

  // The client was created before this event, so it must take up the new flag without being
  // replaced.
  root.publishAs(
    'RemoteFeatureFlagController:stateChange',
    flagsState({ walletFrameworkRpcFailoverEnabled: true }),
    [],
  );
  expect(await mainnet.provider.request({ method: 'eth_gasPrice' })).toMatch(/^0x/);
  await setScenario('normal');
});

it('does not wait long for an unreachable network that the user has selected', async () => {
  // With ten minutes for each request, only a limit of setActiveNetwork itself can end the wait in
  // time.
  const { controller } = setUp({ getRpcServiceOptions: () => ({ timeoutMs: 10 * 60_000 }) });
  await setScenario('silent', 'sepolia');
  await controller.setActiveNetwork('sepolia');
  // The choice of the user stands, even though the network gave no answer.
  expect(controller.state.selectedNetworkClientId).toBe('sepolia');
  await setScenario('normal', 'sepolia');
});

it('keeps a custom network on its own node', async () => {
  const { controller } = setUp({ state: getDefaultNetworkControllerState({ nodeUrlForm: `${world.url}/{network}` }) });
  const { rpcEndpoints } = controller.addNetwork({
    chainId: '0x7a69',
    name: 'Mine',
    nativeCurrency: 'ETH',
    blockExplorerUrls: [],
    rpcEndpoints: [{ type: 'custom', url: `${world.url}/chains/31337` }],
    defaultRpcEndpointIndex: 0,
  });
  // The endpoint was added without an id, so its new id has to be read from the returned
  // configuration. 0x7a69 is 31337, the chain behind the URL.
  const { provider } = controller.getNetworkClientById(rpcEndpoints[0]?.networkClientId ?? '');
  expect(await provider.request({ method: 'net_version' })).toBe('31337');
});

it('sees coins that have just arrived, although the last known block is still young', async () => {
  const { provider } = setUp().mainnet;
  const chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  const [payer, account] = ['0x0000000000000000000000000000000000000b0b', `0x${'c0'.repeat(20)}`] as const;
  // The zero address stands for the chain's own coin here, as the payment below moves no token.
  const money = { provider, account, token: ZERO_ADDRESS };
  const note = await noteBalance(money);
  // Nothing has arrived yet, so the later result of 7 can come only from the payment.
  await expect(sumArrivals({ ...money, note })).resolves.toBe(0n);
  await chain.setBalance({ address: payer, value: 10n ** 20n });
  // The test has no key for the payer. The node must accept the address as a sender before the
  // unsigned transaction is sent.
  await chain.impersonateAccount({ address: payer });
  const hash = await chain.sendUnsignedTransaction({ from: payer, to: account, value: 7n });
  await chain.waitForTransactionReceipt({ hash });
  // Read right after the receipt, with the note from before the payment. An answer from the older
  // block would still be 0.
  await expect(sumArrivals({ ...money, note })).resolves.toBe(7n);
});
