import { wait } from '@nembra/controller-host';
import { type NetworkConfiguration, ZERO_ADDRESS } from '@nembra/primitives';
import { stopClock, TEST_TIME, TestRootMessenger, type TestRootMessengerOf } from '@nembra/test-kit';
import { describe, expect, it, vi } from 'vitest';
import {
  getDefaultNetworkControllerState,
  NetworkController,
  type NetworkControllerMessenger,
  type NetworkControllerOptions,
  type NetworkState,
  NetworkStatus,
  repairNetworkConfigurations,
} from './index';

const clock = stopClock();
const nodeUrlForm = 'https://{network}.nodes.test/v3/{key}';
const defaults = getDefaultNetworkControllerState({ nodeUrlForm });
const mainnet = defaults.networkConfigurationsByChainId['0x1'] as NetworkConfiguration;
const custom = {
  chainId: '0x7a69',
  name: 'Mine',
  nativeCurrency: 'ETH',
  blockExplorerUrls: [],
  rpcEndpoints: [{ type: 'custom', url: 'https://mine.test', networkClientId: 'from-the-caller' }],
  defaultRpcEndpointIndex: 0,
} as const satisfies NetworkConfiguration;

/** Simulates a node for each host; hosts without one do not answer in time. */
function setUp({
  nodes = {},
  ...options
}: Partial<NetworkControllerOptions> & { nodes?: Record<string, object> } = {}) {
  const fetchFunction = vi.fn(async (url: string, init?: RequestInit) => {
    const answer = nodes[new URL(url).host];
    if (answer) return Response.json(answer);
    return new Promise<Response>((_, reject) => init?.signal?.addEventListener('abort', () => reject(new Error())));
  });
  const root: TestRootMessengerOf<NetworkControllerMessenger> = new TestRootMessenger();
  const controller = new NetworkController({
    messenger: root.createChild('NetworkController', {
      actions: ['ConnectivityController:getState'],
      events: ['ConnectivityController:stateChange', 'RemoteFeatureFlagController:stateChange'],
    }),
    nodaraProjectId: 'key',
    nodeUrlForm,
    getRpcServiceOptions: () => ({ fetchFunction, retryDelaysMs: [] }),
    ...options,
  });
  return { root, controller, fetchFunction };
}

const newBlock = { result: { baseFeePerGas: '0x1' } };
const oldBlock = { result: { baseFeePerGas: null } };

describe('the stored state', () => {
  const withMainnet = (changes: object, key = '0x1') => ({
    networkConfigurationsByChainId: { [key]: { ...mainnet, ...changes } },
  });

  it.each([
    [{ networkConfigurationsByChainId: {} }, '`networkConfigurationsByChainId` cannot be empty'],
    [withMainnet({ chainId: '0x5' }), "is filed under '0x1' which does not match its `chainId` of '0x5'"],
    [withMainnet({ blockExplorerUrls: [] }), '`defaultBlockExplorerUrlIndex` that does not refer'],
    [withMainnet({ defaultRpcEndpointIndex: 1 }), '`defaultRpcEndpointIndex` that does not refer'],
    [withMainnet({ rpcEndpoints: [{}] }), 'must have a `networkClientId`'],
    [withMainnet({ rpcEndpoints: [...mainnet.rpcEndpoints, ...mainnet.rpcEndpoints] }), 'a unique `networkClientId`'],
  ])('is refused when it is broken (%#)', (state, message) => {
    expect(() => setUp({ state: state as Partial<NetworkState> })).toThrow(message);
  });

  it('is corrected when an index or a selection is invalid', () => {
    const captureException = vi.fn();
    const status = { status: NetworkStatus.Available, EIPS: {} };
    const state = { ...defaults, selectedNetworkClientId: 'gone', networksMetadata: { gone: status, sepolia: status } };
    const { controller } = setUp({ state, captureException });
    expect(controller.state).toMatchObject({
      selectedNetworkClientId: 'mainnet',
      networksMetadata: { sepolia: status },
    });
    expect(controller.state.networksMetadata).not.toHaveProperty('gone');
    expect(captureException).toHaveBeenCalledTimes(2);
  });

  it('loses only unusable parts when it is repaired', () => {
    const { '0xa': optimism, '0x89': polygon } = defaults.networkConfigurationsByChainId;
    const stored = {
      '0x1': { ...mainnet, defaultRpcEndpointIndex: 7, defaultBlockExplorerUrlIndex: 7 },
      '0xa': { ...optimism, rpcEndpoints: mainnet.rpcEndpoints },
      '0x5': polygon,
      '0x89': 'nonsense',
    };
    const repaired = repairNetworkConfigurations(stored, defaults.networkConfigurationsByChainId);
    expect(repaired).toEqual({ '0x1': mainnet, '0xa': optimism, '0x89': polygon });
    expect(() => setUp({ state: { networkConfigurationsByChainId: repaired } })).not.toThrow();
    const { networkConfigurationsByChainId } = defaults;
    expect(repairNetworkConfigurations('nonsense', networkConfigurationsByChainId)).toBe(
      networkConfigurationsByChainId,
    );
  });
});

describe('the networks', () => {
  it('are added with an id of their own and removed with everything that belongs to them', async () => {
    const { controller } = setUp({ nodes: { 'mine.test': newBlock } });
    controller.init();
    const { networkClientId } = controller.addNetwork(custom).rpcEndpoints[0] ?? { networkClientId: '' };
    expect(networkClientId).toMatch(/^[\da-f-]{36}$/);
    expect(controller.getNetworkConfigurationByNetworkClientId(networkClientId)?.lastUpdatedAt).toBe(TEST_TIME);
    expect(() => controller.addNetwork(custom)).toThrow("Chain '0x7a69' is already configured as 'Mine'");
    await controller.lookupNetwork(networkClientId);
    expect(controller.state.networksMetadata[networkClientId]?.status).toBe(NetworkStatus.Available);

    controller.removeNetwork('0x7a69');
    expect(controller.state.networksMetadata).not.toHaveProperty(networkClientId);
    expect(() => controller.getNetworkClientById(networkClientId)).toThrow('No network client was found with ID');
    expect(() => controller.findNetworkClientIdByChainId('0x7a69')).toThrow('0x7a69');
    expect(() => controller.removeNetwork('0x1')).toThrow('Cannot remove the currently selected network');
  });

  it.each([
    [{ chainId: '0x01' }, 'Invalid `chainId`'],
    [{ rpcEndpoints: [] }, '`defaultRpcEndpointIndex` must refer'],
    [{ rpcEndpoints: [{ type: 'custom', url: 'file:///secret-key' }] }, 'has an invalid URL'],
    [{ rpcEndpoints: [...custom.rpcEndpoints, ...custom.rpcEndpoints] }, 'a unique URL'],
    [{ rpcEndpoints: mainnet.rpcEndpoints }, "does not serve chain '0x7a69'"],
    [{ defaultBlockExplorerUrlIndex: 0 }, '`defaultBlockExplorerUrlIndex` must refer'],
  ])('are refused when they could not work (%#)', (changes, message) => {
    const { controller } = setUp();
    expect(() => controller.addNetwork({ ...custom, ...changes } as NetworkConfiguration)).toThrow(message);
    expect(controller.state.networkConfigurationsByChainId).not.toHaveProperty('0x7a69');
  });

  it('keep the order of their endpoints, and the selection changes when its endpoint is removed', async () => {
    const { root, controller } = setUp({ nodes: { 'second.test': newBlock } });
    controller.init();
    const tracker = controller.getSelectedNetworkClient()?.blockTracker;
    const provider = controller.getSelectedNetworkClient()?.provider;
    const heard = vi.fn();
    tracker?.on('latest', heard);
    const didChange = vi.fn(() => controller.getNetworkConfigurationByChainId('0x1')?.rpcEndpoints.length);
    root.subscribe('NetworkController:networkDidChange', didChange);

    const rpcEndpoints = ['first', 'second'].map((name) => ({ type: 'custom', url: `https://${name}.test` }) as const);
    const fields = { ...mainnet, rpcEndpoints, defaultRpcEndpointIndex: 1 };
    const stored = await controller.updateNetwork('0x1', fields);
    expect(stored.rpcEndpoints).toMatchObject(rpcEndpoints);
    expect(controller.state.selectedNetworkClientId).toBe(stored.rpcEndpoints[1]?.networkClientId);
    expect(didChange).toHaveReturnedWith(2);
    expect(await provider?.request({ method: 'eth_getBlockByNumber', params: ['latest', false] })).toEqual(
      newBlock.result,
    );

    await clock.advance(1_000);
    const again = await controller.updateNetwork('0x1', stored);
    expect(again).toEqual(stored);
    const swapped = { ...stored, rpcEndpoints: [...stored.rpcEndpoints].reverse(), defaultRpcEndpointIndex: 0 };
    expect((await controller.updateNetwork('0x1', swapped)).rpcEndpoints).toEqual(swapped.rpcEndpoints);
    expect(didChange).toHaveBeenCalledTimes(1);
    controller.destroy();
  });
});

describe('the status', () => {
  it.each([
    ['mainnet', { error: { code: -32603, message: 'internal' } }, NetworkStatus.Unknown, 'none'],
    ['mainnet', { error: { code: -32001, message: 'no' } }, NetworkStatus.Unavailable, 'none'],
    [
      'mainnet',
      { error: { code: -32001, message: '{"error":"countryBlocked"}' } },
      NetworkStatus.Blocked,
      'nodaraIsBlocked',
    ],
    [
      'mine',
      { error: { code: -32001, message: '{"error":"countryBlocked"}' } },
      NetworkStatus.Unavailable,
      'nodaraIsUnblocked',
    ],
    ['mainnet', { result: 'nonsense' }, NetworkStatus.Unknown, 'none'],
    ['mainnet', newBlock, NetworkStatus.Available, 'nodaraIsUnblocked'],
  ] as const)('of %s follows from its node’s response (%#)', async (name, answer, status, event) => {
    const { root, controller } = setUp({ nodes: { 'mainnet.nodes.test': answer, 'mine.test': answer } });
    const heard: string[] = [];
    root.subscribe('NetworkController:nodaraIsBlocked', () => heard.push('nodaraIsBlocked'));
    root.subscribe('NetworkController:nodaraIsUnblocked', () => heard.push('nodaraIsUnblocked'));
    controller.init();
    const id = name === 'mine' ? controller.addNetwork(custom).rpcEndpoints[0]?.networkClientId : name;
    await controller.setActiveNetwork(id ?? '');
    expect(controller.state.networksMetadata[id ?? '']?.status).toBe(status);
    expect(heard).toEqual(event === 'none' ? [] : [event]);
  });

  it('is stored for the requested network, even if another one is selected by then', async () => {
    const { controller } = setUp({
      nodes: { 'mainnet.nodes.test': oldBlock, 'base-mainnet.nodes.test': newBlock },
    });
    expect(await controller.getEIP1559Compatibility()).toBe(false);
    controller.init();
    const ofMainnet = controller.getEIP1559Compatibility();
    const lookup = controller.lookupNetwork();
    await controller.setActiveNetwork('base-mainnet');
    expect(await ofMainnet).toBe(false);
    await lookup;
    expect(controller.state.networksMetadata).toEqual({
      mainnet: { status: NetworkStatus.Unknown, EIPS: { 1559: false } },
      'base-mainnet': { status: NetworkStatus.Available, EIPS: { 1559: true } },
    });
  });

  it('does not change while the phone is offline, and is checked again once it is online', async () => {
    const dead = { error: { code: -32001, message: 'no' } };
    const nodes: Record<string, object> = { 'mainnet.nodes.test': newBlock, 'base-mainnet.nodes.test': dead };
    const { root, controller } = setUp({ nodes });
    const connectivity = { connectivityStatus: 'online' as 'online' | 'offline' };
    root.answer({ 'ConnectivityController:getState': () => connectivity });
    const readStatuses = () => Object.values(controller.state.networksMetadata).map(({ status }) => status);
    controller.init();
    await Promise.all([controller.lookupNetwork(), controller.lookupNetwork('base-mainnet')]);

    connectivity.connectivityStatus = 'offline';
    nodes['mainnet.nodes.test'] = dead;
    await controller.lookupNetwork();
    expect(readStatuses()).toEqual([NetworkStatus.Available, NetworkStatus.Unavailable]);

    connectivity.connectivityStatus = 'online';
    nodes['base-mainnet.nodes.test'] = newBlock;
    root.publishAs('ConnectivityController:stateChange', connectivity, []);
    await vi.waitFor(() => expect(readStatuses()).toEqual([NetworkStatus.Available, NetworkStatus.Available]));
  });

  it('is checked only for names that the node provider has', async () => {
    const { controller } = setUp({ nodes: { 'sepolia.nodes.test': newBlock } });
    controller.init();
    await expect(controller.setProviderType('rpc')).rejects.toThrow('Use "setActiveNetwork"');
    await expect(controller.setProviderType('nowhere')).rejects.toThrow('Unknown Nodara provider type "nowhere".');
    await controller.setProviderType('sepolia');
    expect(controller.state.selectedNetworkClientId).toBe('sepolia');
  });
});

it('announces a switch while the old client still exists', async () => {
  const { root, controller } = setUp({ nodes: { 'mine.test': newBlock, 'other.test': newBlock } });
  controller.init();
  const id = controller.addNetwork(custom).rpcEndpoints[0]!.networkClientId;
  await controller.setActiveNetwork(id);
  const found: boolean[] = [];
  root.subscribe('NetworkController:networkWillChange', () => found.push(id in controller.getNetworkClientRegistry()));
  await controller.updateNetwork(custom.chainId, {
    ...custom,
    rpcEndpoints: [{ type: 'custom', url: 'https://other.test' }],
  });
  expect(found).toEqual([true]);
});

describe('a read of the latest block', () => {
  /** Every balance is the number of the block at which it is read; a response takes 100 ms. */
  function setUpNode() {
    const node = { block: '0x1' };
    const fetchFunction = async (_url: string, init?: RequestInit) => {
      const { method, params } = JSON.parse(String(init?.body));
      if (method === 'eth_blockNumber') return Response.json({ result: node.block });
      const result = params[1] === 'latest' ? node.block : params[1];
      await wait(100);
      return Response.json({ result });
    };
    const { controller } = setUp({ getRpcServiceOptions: () => ({ fetchFunction }) });
    const { blockTracker, pageProvider, provider } = controller.getNetworkClientById('mainnet');
    const request = { method: 'eth_getBalance', params: [ZERO_ADDRESS, 'latest'] };
    const read = () => provider.request(request);
    const readForPage = () => pageProvider.request(request);
    return { blockTracker, node, read, readForPage };
  }

  it('does not share a pending request for an earlier block', async () => {
    const { blockTracker, node, read } = setUpNode();
    const early = read();
    await clock.advance(50);
    node.block = '0x2';
    await blockTracker.checkForLatestBlock();
    const late = read();
    await clock.advance(200);
    expect([await early, await late, await read()]).toEqual(['0x1', '0x2', '0x2']);
  });

  it('uses a newer block for a dapp, which may already know it from elsewhere', async () => {
    const { node, read, readForPage } = setUpNode();
    const first = readForPage();
    await clock.advance(1_000);
    node.block = '0x2';
    const [own, ofPage] = [read(), readForPage()];
    await clock.advance(200);
    expect([await first, await own, await ofPage]).toEqual(['0x1', '0x1', '0x2']);
  });

  it('follows the chain after the clock was set back', async () => {
    const { blockTracker, node } = setUpNode();
    await blockTracker.getLatestBlock();
    node.block = '0x2';
    vi.setSystemTime(Date.now() - 3_600_000);
    expect(await blockTracker.getLatestBlock()).toBe('0x2');
  });
});
