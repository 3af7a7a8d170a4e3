import type { AreaRoutes } from './AreaRoutes';

const names = {
  MODAL: {
    DEPRECATED_NETWORK: 'ModalDeprecatedNetwork',
    MULTI_RPC_MIGRATION_MODAL: 'ModalMultiRpcMigration',
  },
  SETTINGS: {
    NETWORKS_MANAGEMENT: 'SettingsNetworksManagement',
  },
  SHEET: {
    NETWORK_MANAGER: 'SheetNetworkManager',
    NETWORK_SELECTOR: 'SheetNetworkSelector',
  },
} as const;

const literals = ['AddNetwork'] as const;

type Params = {
  [names.SHEET.NETWORK_SELECTOR]: { source?: 'SendFlow' } | undefined;
  /** With a chain id, the screen edits that network. */
  AddNetwork: { chainId?: `0x${string}` } | undefined;
};

export const networksRouteNames: AreaRoutes<typeof names, Params, typeof literals> = { names, literals };
