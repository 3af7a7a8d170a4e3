// Stored with permissions and written in manifests: add, never change a value.

/** The permissions that let a Moxel be called, or change what is around it. */
export const MoxelEndowments = {
  NetworkAccess: 'endowment:network-access',
  TransactionInsight: 'endowment:transaction-insight',
  Cronjob: 'endowment:cronjob',
  EthereumProvider: 'endowment:ethereum-provider',
  Rpc: 'endowment:rpc',
  WebAssembly: 'endowment:webassembly',
  LifecycleHooks: 'endowment:lifecycle-hooks',
  HomePage: 'endowment:page-home',
  SettingsPage: 'endowment:page-settings',
  SignatureInsight: 'endowment:signature-insight',
  NameLookup: 'endowment:name-lookup',
  Keyring: 'endowment:keyring',
  Assets: 'endowment:assets',
  Protocol: 'endowment:protocol',
} as const;
export type MoxelEndowments = (typeof MoxelEndowments)[keyof typeof MoxelEndowments];

export const MoxelCaveatType = {
  /** Of "wallet_moxel": the Moxels that an origin may call. */
  MoxelIds: 'moxelIds',
  PermittedDerivationPaths: 'permittedDerivationPaths',
  PermittedCoinTypes: 'permittedCoinTypes',
  /** How long a request to the handler may take, in milliseconds. */
  MaxRequestTime: 'maxRequestTime',
  ChainIds: 'chainIds',
  Cronjob: 'moxelCronjob',
  TransactionOrigin: 'transactionOrigin',
  SignatureOrigin: 'signatureOrigin',
  RpcOrigin: 'rpcOrigin',
  KeyringOrigin: 'keyringOrigin',
  LookupMatchers: 'lookupMatchers',
  ProtocolScopes: 'protocolScopes',
} as const;
export type MoxelCaveatType = (typeof MoxelCaveatType)[keyof typeof MoxelCaveatType];

/** The permission that connects an origin to Moxels, and the method with which it calls them. */
export const WALLET_MOXEL_PERMISSION_KEY = 'wallet_moxel';
