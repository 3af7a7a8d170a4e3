/** The permissions that let a Moxel be called, or give its code more globals. */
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
  /** `{ allowedOrigins, capabilities }`. Without `capabilities`, the Moxel reports its accounts itself, by events. */
  Keyring: 'endowment:keyring',
  Assets: 'endowment:assets',
  Protocol: 'endowment:protocol',
} as const;
export type MoxelEndowments = (typeof MoxelEndowments)[keyof typeof MoxelEndowments];

export const MoxelCaveatType = {
  /** The Moxels that an origin may call, as an object with their ids as keys. */
  MoxelIds: 'moxelIds',
  /** CAIP-2 ids. */
  ChainIds: 'chainIds',
  /** The time limit of a handler, in milliseconds. */
  MaxRequestTime: 'maxRequestTime',
  PermittedDerivationPaths: 'permittedDerivationPaths',
  PermittedCoinTypes: 'permittedCoinTypes',
  /** `{ jobs }`. */
  MoxelCronjob: 'moxelCronjob',
  TransactionOrigin: 'transactionOrigin',
  SignatureOrigin: 'signatureOrigin',
  RpcOrigin: 'rpcOrigin',
  /** `{ allowedOrigins }`. */
  KeyringOrigin: 'keyringOrigin',
  LookupMatchers: 'lookupMatchers',
  /** By CAIP-2 id: the methods that the Moxel answers on that chain. */
  ProtocolScopes: 'protocolScopes',
} as const;
export type MoxelCaveatType = (typeof MoxelCaveatType)[keyof typeof MoxelCaveatType];

/** Connects an origin to Moxels, with a caveat of type `MoxelIds`. */
export const WALLET_MOXEL_PERMISSION_KEY = 'wallet_moxel';
