import type { MultichainNetworkControllerState } from '@nembra/multichain-network-controller';
import { getDefaultNetworkControllerState, type NetworkState } from '@nembra/network-controller';
import { CHAIN_IDS, type Hex, type NetworkConfiguration, SolScope, XlmScope } from '@nembra/primitives';
import { TestRootMessenger, type TestRootMessengerOf } from '@nembra/test-kit';
import { expect, it, vi } from 'vitest';
import {
  NetworkEnablementController,
  type NetworkEnablementControllerMessenger,
  type NetworkEnablementControllerState,
  Slip44Service,
} from './index';

const CUSTOM = '0x7a69';

function setUp({
  enabled,
  multichain = [],
}: {
  enabled?: NetworkEnablementControllerState['enabledNetworkMap'];
  multichain?: string[];
} = {}) {
  const root: TestRootMessengerOf<NetworkEnablementControllerMessenger> = new TestRootMessenger();
  let { networkConfigurationsByChainId: networks } = getDefaultNetworkControllerState({
    nodeUrlForm: 'https://n.test',
  });
  root.answer({
    'NetworkController:getState': () => ({ networkConfigurationsByChainId: networks }) as NetworkState,
    'MultichainNetworkController:getState': () =>
      ({
        multichainNetworkConfigurationsByChainId: Object.fromEntries(multichain.map((id) => [id, {}])),
      }) as unknown as MultichainNetworkControllerState,
  });
  const controller = new NetworkEnablementController({
    messenger: root.createChild('NetworkEnablementController', {
      actions: ['NetworkController:getState', 'MultichainNetworkController:getState'],
      events: ['NetworkController:networkAdded', 'NetworkController:networkRemoved'],
    }),
    state: enabled && { enabledNetworkMap: enabled },
  });
  const add = async (chainId: Hex) => {
    networks = { ...networks, [chainId]: { ...networks['0x1'], chainId } as NetworkConfiguration };
    root.publishAs('NetworkController:networkAdded', networks[chainId] as NetworkConfiguration);
  };
  const remove = (chainId: Hex) => {
    const { [chainId]: removed, ...rest } = networks;
    networks = rest;
    root.publishAs('NetworkController:networkRemoved', removed as NetworkConfiguration);
  };
  return { controller, add, remove };
}

const listEnabled = ({ state }: NetworkEnablementController) =>
  Object.values(state.enabledNetworkMap).flatMap((bucket) =>
    Object.entries(bucket).flatMap(([key, isOn]) => (isOn ? [key] : [])),
  );

it('starts with the popular networks, and finds each by both forms of its id', () => {
  const { controller } = setUp({ multichain: [XlmScope.Pubnet, SolScope.Mainnet] });
  const popular = controller.listPopularEvmNetworks();
  expect(popular).toEqual(expect.arrayContaining([CHAIN_IDS.MAINNET, CHAIN_IDS.TIVRA_MAINNET, CHAIN_IDS.BASE]));
  expect(popular).not.toContain(CHAIN_IDS.SEPOLIA);
  expect(Object.keys(controller.state.enabledNetworkMap.eip155 ?? {})).toEqual(popular);
  expect(controller.isNetworkEnabled('eip155:59144')).toBe(true);
  controller.enableNetwork('eip155:1');
  expect(listEnabled(controller)).toEqual(['0x1']);
  controller.enableNetworkInNamespace(SolScope.Devnet, 'solana');
  expect(listEnabled(controller)).toEqual(['0x1', SolScope.Devnet]);
  expect(() => controller.enableNetworkInNamespace('0x1', 'solana')).toThrow(
    'Chain ID 0x1 belongs to namespace eip155, but namespace solana was specified',
  );
  controller.enableAllPopularNetworks();
  expect(listEnabled(controller)).toEqual([...popular, SolScope.Mainnet, XlmScope.Pubnet]);
  expect(controller.listPopularMultichainNetworks()).toEqual([SolScope.Mainnet, XlmScope.Pubnet]);
});

it.each([
  { title: 'a popular network joins others', added: CHAIN_IDS.AVAXCCHAIN, on: ['0x1', '0xa'], joins: true },
  {
    title: 'a popular network takes the place of a single one',
    added: CHAIN_IDS.AVAXCCHAIN,
    on: ['0x1'],
    joins: false,
  },
  { title: 'a custom network stands alone', added: CUSTOM, on: ['0x1', '0xa'], joins: false },
] as const)('$title when it is added', async ({ added, on, joins }) => {
  const { controller, add } = setUp({ enabled: { eip155: Object.fromEntries(on.map((id) => [id, true])) } });
  await add(added);
  await vi.waitFor(() => expect(listEnabled(controller)).toEqual(joins ? [...on, added] : [added]));
});

it.each([
  { on: ['0x1'], shown: ['0x1'] },
  { on: ['0x1', '0xa'], shown: ['0x1', '0xa', CHAIN_IDS.AVAXCCHAIN] },
])('shows $shown after a feature has added a network to $on', async ({ on, shown }) => {
  const { controller, add } = setUp({ enabled: { eip155: Object.fromEntries(on.map((id) => [id, true])) } });
  await controller.keepSelectionWhile(() => add(CHAIN_IDS.AVAXCCHAIN));
  await vi.waitFor(() => expect(controller.state.enabledNetworkMap.eip155).toHaveProperty(CHAIN_IDS.AVAXCCHAIN));
  expect(listEnabled(controller)).toEqual(shown);
});

it('never leaves a wallet without an enabled network', async () => {
  const { controller, add, remove } = setUp({ enabled: { eip155: { '0x1': true } } });
  void add(CUSTOM);
  remove(CUSTOM);
  await Promise.resolve();
  expect(listEnabled(controller)).toEqual(['0x1']);
  remove('0x1');
  expect(listEnabled(controller)).toEqual(['0xe708']);
  controller.enableNetwork(XlmScope.Pubnet);
  expect(listEnabled(controller)).toEqual([XlmScope.Pubnet]);
});

it('enables a new network even if its coin is unknown', async () => {
  const lookUp = vi.spyOn(Slip44Service, 'getEvmSlip44').mockRejectedValue(new Error('unknown'));
  const { controller, add } = setUp();
  await add(CUSTOM);
  await vi.waitFor(() => expect(listEnabled(controller)).toEqual([CUSTOM]));
  expect(controller.state.nativeAssetIdentifiers).toEqual({});
  lookUp.mockRestore();
});

it('adds networks configured since the last start, and keeps existing settings', async () => {
  const { controller } = setUp({ enabled: { eip155: { '0x1': true } }, multichain: [SolScope.Mainnet] });
  await controller.init();
  expect(listEnabled(controller)).toEqual(['0x1']);
  expect(controller.state.enabledNetworkMap.solana).toEqual({ [SolScope.Mainnet]: false });
  expect(controller.state.nativeAssetIdentifiers['eip155:137']).toBe('eip155:137/slip44:966');
  await controller.initNativeAssetIdentifiers([
    { chainId: SolScope.Mainnet, nativeCurrency: 'SOL' },
    { chainId: XlmScope.Testnet, nativeCurrency: 'NOTHING' },
  ]);
  expect(controller.state.nativeAssetIdentifiers[SolScope.Mainnet]).toBe(`${SolScope.Mainnet}/slip44:501`);
  expect(controller.state.nativeAssetIdentifiers).not.toHaveProperty(XlmScope.Testnet);
});
