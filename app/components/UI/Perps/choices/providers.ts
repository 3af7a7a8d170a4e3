import type { PerpsProviderId } from '@nembra/perps-controller';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectPerpsNetwork } from '~/selectors/perpsController';

export const PROVIDER_DISPLAY_INFO = {
  hyperliquid: { id: 'hyperliquid', name: 'HyperLiquid', description: 'High-performance L1 perps' },
  myx: { id: 'myx', name: 'MYX', description: 'BNB Chain perps (Beta)' },
  aggregated: { id: 'aggregated', name: 'All Providers', description: 'Aggregated multi-provider view' },
} as const satisfies Record<PerpsProviderId, { id: PerpsProviderId; name: string; description: string }>;

export type ProviderNetworkOption = {
  id: string;
  providerId: PerpsProviderId;
  isTestnet: boolean;
  name: string;
  network: 'Mainnet' | 'Testnet';
  description: string;
};

/** The choices of exchange and network. */
export const PROVIDER_NETWORK_OPTIONS: readonly ProviderNetworkOption[] = (
  ['aggregated', 'hyperliquid', 'myx'] as const
).flatMap((providerId) =>
  [false, true].map((isTestnet) => {
    const { name, description } = PROVIDER_DISPLAY_INFO[providerId];
    return {
      id: `${providerId}-${isTestnet ? 'testnet' : 'mainnet'}`,
      providerId,
      isTestnet,
      name,
      network: isTestnet ? 'Testnet' : 'Mainnet',
      description: providerId === 'myx' && isTestnet ? 'Tivra Sepolia perps (Beta)' : description,
    } as const;
  }),
);

export const usePerpsNetwork = () => useSelector(selectPerpsNetwork);

const getController = () => EngineHolder.context.PerpsController;

const operations = {
  toggleTestnet: () => getController().toggleTestnet(),
  getCurrentNetwork: () => getController().getCurrentNetwork(),
  switchProvider: (providerId: PerpsProviderId) => getController().switchProvider(providerId),
  disconnect: () => getController().disconnect(),
};

/** Operations to change the exchange and its network. Always the same object. */
export const usePerpsNetworkConfig = () => operations;
