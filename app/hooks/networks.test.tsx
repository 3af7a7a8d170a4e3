import { Messenger } from '@nembra/controller-host';
import { NetworkStatus } from '@nembra/network-controller';
import type { RemoteFeatureFlagControllerEvents } from '@nembra/remote-feature-flag-controller';
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { controlWorld } from 'local-world/control';
import { Text } from 'react-native';
import { Provider } from 'react-redux';
import { afterEach, beforeEach, expect, inject, it } from 'vitest';
import { render } from 'vitest-browser-react';
import Engine from '~/core/Engine';
import { clearPhone, type StartedWallet, startWallet } from '~/test/startWallet';
import { useCurrentNetworkInfo } from './useCurrentNetworkInfo';
import { useNetworkEnablement } from './useNetworkEnablement';
import { useSafeChains } from './useSafeChains';

const world = controlWorld(inject('worldUrl'));
let wallet: StartedWallet;

beforeEach(async () => {
  await clearPhone();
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
      <Text>{`${enabledNetworks.length} of ${popularNetworks.length} popular, ${safeChains?.length} listed`}</Text>
      <Text onPress={() => enableNetwork('0x1')}>Only Ethereum</Text>
    </>
  );
}

it('shows which networks count, and changes it', async () => {
  Engine.context.PreferencesController.setUseSafeChainsListValidation(true);
  const screen = await render(
    <Provider store={wallet.store}>
      <QueryClientProvider client={new QueryClient()}>
        <Networks />
      </QueryClientProvider>
    </Provider>,
  );
  await expect.element(screen.getByText('9 of 9 popular, 10 listed')).toBeVisible();
  await screen.getByText('Only Ethereum').click();
  await expect.element(screen.getByText('1 of 9 popular, 10 listed')).toBeVisible();
});

it('goes on over another node when the provider goes down while the wallet is in use', async () => {
  const { NetworkController } = Engine.context;
  const provider = NetworkController.getSelectedNetworkClient()?.provider;
  const askForBlock = () => provider?.request({ method: 'eth_blockNumber' });
  const readStatus = () => NetworkController.state.networksMetadata.mainnet?.status;
  await NetworkController.lookupNetwork();
  expect(readStatus()).toBe(NetworkStatus.Available);

  await world.setChainScenario({ scenario: 'down' });
  await expect(askForBlock()).rejects.toMatchObject({ reason: 'connection_failed' });
  await expect.poll(readStatus, { timeout: 5_000 }).toBe(NetworkStatus.Unknown);

  const flags = new Messenger<'RemoteFeatureFlagController', never, RemoteFeatureFlagControllerEvents>({
    namespace: 'RemoteFeatureFlagController',
    parent: Engine.controllerMessenger,
  });
  const remoteFeatureFlags = { walletFrameworkRpcFailoverEnabled: true };
  flags.publish('RemoteFeatureFlagController:stateChange', { remoteFeatureFlags, cacheTimestamp: 0 }, []);
  expect(await askForBlock()).toMatch(/^0x/);
  await expect.poll(readStatus, { timeout: 5_000 }).toBe(NetworkStatus.Available);
});
