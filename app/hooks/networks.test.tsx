import { NetworkStatus } from '@nembra/network-controller';
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { controlWorld } from 'local-world/control';
import { Text } from 'react-native';
import { Provider } from 'react-redux';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { render } from 'vitest-browser-react';
import { Engine } from '~/core/Engine';
import { type StartedWallet, startWallet } from '~/test/startWallet';
import { worldUrl } from '~/test/worldUrl';
import { useCurrentNetworkInfo } from './useCurrentNetworkInfo';
import { useNetworkEnablement } from './useNetworkEnablement';
import { useSafeChains } from './useSafeChains';

const world = controlWorld(worldUrl);
let wallet: StartedWallet;

beforeEach(async () => {
  wallet = await startWallet();
});
afterEach(async () => {
  await world.setChainScenario({ scenario: 'normal' });
  await wallet.stop();
});

function Networks() {
  const { popularNetworks, enableNetwork } = useNetworkEnablement();
  const { enabledNetworks } = useCurrentNetworkInfo();
  const { safeChains } = useSafeChains();
  return (
    <>
      <Text>{`${enabledNetworks.length} enabled, ${popularNetworks.length} popular, ${safeChains?.length} listed`}</Text>
      <Text onPress={() => enableNetwork('0x1')}>Only Ethereum</Text>
    </>
  );
}

it('shows and changes the enabled networks', async () => {
  Engine.context.PreferencesController.setUseSafeChainsListValidation(true);
  const screen = await render(
    <Provider store={wallet.store}>
      <QueryClientProvider client={new QueryClient()}>
        <Networks />
      </QueryClientProvider>
    </Provider>,
  );
  await expect.element(screen.getByText('13 enabled, 9 popular, 10 listed')).toBeVisible();
  await screen.getByText('Only Ethereum').click();
  await expect.element(screen.getByText('1 enabled, 9 popular, 10 listed')).toBeVisible();
});

it('switches to another node when the provider fails during use', async () => {
  const { NetworkController, RemoteFeatureFlagController } = Engine.context;
  const readFlags = () => RemoteFeatureFlagController.state.remoteFeatureFlags;
  await expect.poll(readFlags).toMatchObject({ walletFrameworkRpcFailoverEnabled: true });
  await NetworkController.lookupNetwork();
  await world.forgetRequests('chains');

  await world.setChainScenario({ scenario: 'down' });
  const provider = NetworkController.getSelectedNetworkClient()?.provider;
  expect(await provider?.request({ method: 'eth_blockNumber' })).toMatch(/^0x/);
  const asked = (await world.readRequests('chains')).map(({ network }) => network);
  expect(asked).toEqual(expect.arrayContaining(['mainnet', '1']));
  await NetworkController.lookupNetwork();
  expect(NetworkController.state.networksMetadata.mainnet?.status).toBe(NetworkStatus.Available);
});
