import type { ConfigRegistryControllerState, NetworkFlags, RegistryNetworkConfig } from './types';

const FLAG_NAMES = ['isFeatured', 'isTestnet', 'isActive', 'isDeprecated', 'isDefault'] as const;

/** The networks whose flags equal all those in the filter. A missing flag is not the same as false. */
export function filterNetworks(
  entries: readonly RegistryNetworkConfig[],
  filter: NetworkFlags = {},
): RegistryNetworkConfig[] {
  return entries.filter(({ config }) =>
    FLAG_NAMES.every((name) => filter[name] === undefined || config[name] === filter[name]),
  );
}

export const selectNetworks = ({ configs }: ConfigRegistryControllerState) => configs.networks;

let last: { networks?: object; featured: Record<string, RegistryNetworkConfig> } = { featured: {} };

/** By chain id. Returns the same object until the catalogue changes. */
export function selectFeaturedNetworks(state: ConfigRegistryControllerState): Record<string, RegistryNetworkConfig> {
  const networks = selectNetworks(state);
  if (last.networks !== networks) {
    const featured = filterNetworks(Object.values(networks), { isFeatured: true, isActive: true, isTestnet: false });
    last = { networks, featured: Object.fromEntries(featured.map((entry) => [entry.chainId, entry])) };
  }
  return last.featured;
}
