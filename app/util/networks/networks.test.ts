import { getDefaultNetworkControllerState } from '@nembra/network-controller';
import { CHAIN_IDS, isSafeChainId, type NetworkConfiguration, SolScope } from '@nembra/primitives';
import { describe, expect, it } from 'vitest';
import { NO_RPC_BLOCK_EXPLORER } from '~/constants/blockExplorers';
import { NODARA_PROJECT_ID } from '~/constants/network';
import { networkImages } from '~/images/networks';
import { buildSettings, nodeUrl } from '~/platform/build-settings';
import {
  compareSanitizedUrl,
  convertNetworkId,
  createProviderConfig,
  DomainProxyMap,
  findBlockExplorerUrlForChain,
  formatBlockExplorerTokenUrl,
  formatBlockExplorerTransactionUrl,
  formatRpcUrlForDisplay,
  getBlockExplorerName,
  getBlockExplorerTxUrl,
  getIsNembraNodaraEndpointUrl,
  getIsNodaraEndpoint,
  getNetworkConfigurationsByCaipChainId,
  getNetworkImageSource,
  getNetworkNameFromProviderConfig,
  hideKeyFromUrl,
  hideProtocolFromUrl,
  isPrefixedFormattedHexString,
  isPrivateConnection,
  isPublicEndpointUrl,
  PopularList,
  stripKeyFromNodaraUrl,
  stripProtocol,
} from './index';

const { networkConfigurationsByChainId: networks } = getDefaultNetworkControllerState(buildSettings);
const mainnet = networks['0x1'] as NetworkConfiguration;
const custom: NetworkConfiguration = {
  ...mainnet,
  chainId: '0x7a69',
  name: 'Mine',
  blockExplorerUrls: [''],
  rpcEndpoints: [{ type: 'custom', url: 'https://mine.test', networkClientId: 'id' }],
};

describe('an RPC address', () => {
  it.each([
    ['https://mainnet.nodes.test/v3/SECRET', 'mainnet.nodes.test/v3'],
    ['https://h.test/v2/SECRET/', 'h.test/v2'],
    ['https://h.test?apikey=SECRET', 'h.test'],
    ['https://h.test/rpc/SECRET?x=/y#z', 'h.test/rpc'],
    ['https://user:SECRET@h.test/', 'h.test'],
    ['https://h.test', 'h.test'],
    ['no url', 'no url'],
    [`https://${'a'.repeat(31)}.test`, `${'a'.repeat(31)}.test`],
    [`https://${'a'.repeat(32)}.test`, `${'a'.repeat(32)}.te…`],
  ])('%s is shown as %s', (url, shown) => {
    expect(formatRpcUrlForDisplay(url)).toBe(shown);
  });

  it.each([
    [hideKeyFromUrl, 'https://h.test/a/b?c=d', 'https://h.test/a'],
    [hideKeyFromUrl, 'https://h.test/', 'https://h.test'],
    [hideKeyFromUrl, 'HTTPS://h.test', 'HTTPS:/'],
    [hideKeyFromUrl, undefined, undefined],
    [hideProtocolFromUrl, 'https://h.test:8545/?a=b#c', 'h.test:8545?a=b#c'],
    [stripProtocol, 'https://h.test/a?b=c', 'h.test/a'],
    [stripKeyFromNodaraUrl, 'https://n.test/v3/{nodaraProjectId}', 'https://n.test'],
    [stripKeyFromNodaraUrl, `https://n.test/v3/${NODARA_PROJECT_ID}/x`, `https://n.test/v3/${NODARA_PROJECT_ID}/x`],
  ])('is shortened by each helper (%#)', (helper, url, result) => {
    expect(helper(url)).toBe(result);
  });

  it('is the same with and without one slash at its end', () => {
    expect(compareSanitizedUrl('https://h.test/', 'https://h.test')).toBe(true);
    expect(compareSanitizedUrl('https://H.test', 'https://h.test')).toBe(false);
  });

  it("is recognised as the node provider's only with the project's key", () => {
    const placeholder = buildSettings.nodeUrlForm.replace('{key}', '{nodaraProjectId}');
    const urls = [nodeUrl('mainnet'), placeholder.replace('{network}', 'sepolia')];
    for (const url of urls) {
      expect(getIsNembraNodaraEndpointUrl(url, NODARA_PROJECT_ID)).toBe(true);
      expect(getIsNodaraEndpoint(url, NODARA_PROJECT_ID)).toBe(true);
      expect(getIsNodaraEndpoint(`${url}/`, NODARA_PROJECT_ID)).toBe(false);
      expect(getIsNodaraEndpoint(url.replace(/[^/]+$/, 'other'), 'o.her')).toBe(false);
    }
    const withPath = placeholder.replace('{network}', 'a/b');
    expect([getIsNembraNodaraEndpointUrl(withPath, 'k'), getIsNodaraEndpoint(withPath, 'k')]).toEqual([true, false]);
  });

  it.each([
    [PopularList[0]?.rpcUrl, true],
    ['https://rpc.ankr.com/eth', true],
    ['https://ankr.com.evil.test/eth', false],
    ['https://mine.test', false],
  ])('%s is public: %s', (url, isPublic) => {
    expect(isPublicEndpointUrl(url ?? '', NODARA_PROJECT_ID)).toBe(isPublic);
  });
});

it.each([
  [1, '1'],
  ['0x38', '56'],
  ['56', '56'],
  ['0x', undefined],
  ['5a', undefined],
  [Number.NaN, undefined],
])('%s is the network id %s', (value, id) => {
  if (id === undefined) expect(() => convertNetworkId(value)).toThrow('Cannot parse as a valid network ID');
  else expect(convertNetworkId(value)).toBe(id);
});

it('recognises valid chain ids', () => {
  expect(['1', 1, '0x1', 4503599627370476].map(isSafeChainId)).toEqual([true, true, true, true]);
  expect([0, -1, 1.5, '', 'x', 4503599627370477].some(isSafeChainId)).toBe(false);
  expect(['0x1', '0xAb'].every(isPrefixedFormattedHexString)).toBe(true);
  expect(['0x0', '0x01', '1', 1].some(isPrefixedFormattedHexString)).toBe(false);
  expect(['localhost', '192.168.0.2', '172.16.0.1'].every(isPrivateConnection)).toBe(true);
  expect(['10.evil.test', '172.32.0.1', 'localhost.evil.test'].some(isPrivateConnection)).toBe(false);
});

describe('a network', () => {
  it('has its configuration and name, and is listed by chain id', () => {
    const config = createProviderConfig(custom, custom.rpcEndpoints[0] as NetworkConfiguration['rpcEndpoints'][0]);
    expect(config).toEqual({
      chainId: '0x7a69',
      ticker: 'ETH',
      rpcPrefs: {},
      type: 'rpc',
      id: 'id',
      nickname: 'Mine',
      rpcUrl: 'https://mine.test',
    });
    expect(getNetworkNameFromProviderConfig({ ...config, chainId: '0x1' })).toBe('Mine');
    expect(getNetworkNameFromProviderConfig({ chainId: '0x1', type: 'mainnet' })).toBe('Ethereum Main Network');
    expect(getNetworkNameFromProviderConfig({ chainId: '0x99', type: 'gone' })).toBe('Private network');
    const filed = getNetworkConfigurationsByCaipChainId(
      { '0xe708': mainnet },
      { [SolScope.Mainnet]: { name: 'Solana' } },
    );
    expect(Object.entries(filed).map(([key, { caipChainId }]) => [key, caipChainId])).toEqual([
      ['eip155:59144', 'eip155:59144'],
      [SolScope.Mainnet, SolScope.Mainnet],
    ]);
  });

  it.each([
    [{ chainId: 'eip155:0' }, networkImages.ethereum],
    [{ chainId: 'eip155:59144' }, networkImages.tivra],
    [{ chainId: CHAIN_IDS.HYPER_EVM }, networkImages.hyperevm],
    [{ chainId: SolScope.Devnet }, networkImages.solanaDevnet],
    [{ chainId: SolScope.Testnet }, undefined],
    [{ chainId: '0x7a69', networkType: 'sepolia' }, networkImages.sepolia],
    [{ chainId: '0x7a69' }, undefined],
  ])('has its picture (%#)', (network, image) => {
    expect(getNetworkImageSource(network)).toBe(image);
  });

  it('has its explorer', () => {
    const changed = { ...networks, '0x1': { ...mainnet, blockExplorerUrls: ['https://fake.test'] } };
    expect(findBlockExplorerUrlForChain('0x1', changed)).toBe('https://etherscan.io');
    expect(findBlockExplorerUrlForChain('eip155:137', {})).toBe('https://polygonscan.com');
    expect(findBlockExplorerUrlForChain(SolScope.Mainnet, {})).toContain('solscan');
    const withoutExplorer = { '0x7a69': { ...custom, blockExplorerUrls: [NO_RPC_BLOCK_EXPLORER] } };
    expect(findBlockExplorerUrlForChain('0x7a69', withoutExplorer)).toBeUndefined();
    expect(getBlockExplorerTxUrl('rpc', '0xab', 'https://e.test/')).toEqual({
      url: 'https://e.test//tx/0xab',
      title: 'e.test',
    });
    expect(getBlockExplorerTxUrl('rpc', '0xab')).toEqual({ url: null, title: null });
    expect(getBlockExplorerTxUrl('polygon-mainnet', '0xab').url).toBe('https://polygonscan.com/tx/0xab');
    expect(getBlockExplorerName('https://sepolia.basescan.org/')).toBe('Basescan');
    const formats = { url: '', address: 'a/{address}', transaction: '{txId}/{txId}' };
    expect(formatBlockExplorerTransactionUrl(formats, '$&')).toBe('$&/{txId}');
    expect(formatBlockExplorerTokenUrl(formats, 'T')).toBe('a/T');
  });
});

it('removes the proxies of closed sites', () => {
  const proxies = new DomainProxyMap([
    ['a.test', 1],
    ['b.test', 2],
  ] as never);
  proxies.cleanInactiveDomains(['b.test']);
  expect([...proxies.keys()]).toEqual(['b.test']);
  expect(String(proxies)).toBe('[object DomainProxyMap]');
});
