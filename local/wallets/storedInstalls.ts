/**
 * The stored data of older app versions. It is written by hand, because there is no older release. Each install has
 * two named accounts, of which the second is selected, a custom network, a token, an NFT, a payment, a contact and a
 * connected site.
 */
export type StoredInstall = {
  /** The version of its stored state. */
  version: number;
  /** By file name. */
  files: Record<string, string>;
  /** The entries of the storage that the first versions used, by key. */
  older?: Record<string, string>;
};

/**
 * The pair has exactly two entries because the builders match names and account ids by index and
 * take entry 1 as the selected account. The vault is copied unchanged into each install, and
 * nothing here checks that it belongs to these addresses.
 */
export type StoredWallet = { vault: string; addresses: readonly [string, string] };

/**
 * Some builders repeat these values in another form, so a change here needs one there too. Chain
 * id 0x4d2 is 4 * 256 + 13 * 16 + 2 = 1234, which createFirst writes as a number, and the host of
 * `site` and the ticker HOME also appear as literals.
 */
export const storedInstallFacts = {
  accountNames: ['Savings', 'Travel'],
  network: { chainId: '0x4d2', name: 'Home net', nativeCurrency: 'HOME', rpcUrl: 'https://home-net.example/rpc' },
  token: { address: '0x3434343434343434343434343434343434343434', symbol: 'TKN', decimals: 6 },
  nft: { address: '0xbc4ca0eda7647a8ab7c2061c2e118a18a936f13d', tokenId: '12', name: 'Harbor seal' },
  payment: { id: '0b6f1d52-8b0f-11ee-9a35-3c6f0a4a6d00', hash: `0x${'5e'.repeat(32)}` },
  contact: { address: '0x1212121212121212121212121212121212121212', name: 'Ann' },
  site: 'https://harbor.example',
} as const;

const { accountNames, contact, network, nft, payment, site, token } = storedInstallFacts;

/**
 * Ordered from oldest to newest: -1, 40, 100, 138. Each call builds new objects, so changing one
 * result leaves later ones alone. Several helpers below are const arrow functions, so a call
 * before this module has finished loading would throw.
 */
export const createStoredInstalls = (wallet: StoredWallet): StoredInstall[] => [
  createFirst(wallet),
  createOfVersion40(wallet),
  createOfVersion100(wallet),
  createOfVersion138(wallet),
];

/**
 * Everything sits in one string of the older storage, with no files. Keys differ from later
 * layouts: contacts have no chain level, tokens are grouped by account and then by network name,
 * and NFTs use the decimal chain id.
 */
function createFirst({ vault, addresses }: StoredWallet): StoredInstall {
  const root = {
    engine: {
      backgroundState: {
        KeyringController: { vault, isUnlocked: false, keyrings: [], keyringTypes: [] },
        PreferencesController: {
          ...createPreferences(addresses),
          frequentRpcList: [{ rpcUrl: network.rpcUrl, chainId: 1234, ticker: 'HOME', nickname: network.name }],
        },
        NetworkController: { provider: { type: 'mainnet' }, network: '1', properties: {} },
        AddressBookController: {
          addressBook: { [contact.address]: { ...contact, chainId: '1', memo: '', isEns: false } },
        },
        AssetsController: {
          allTokens: { [addresses[1]]: { mainnet: [token] } },
          ignoredTokens: [],
          allCollectibles: createNfts(addresses, '1'),
          allCollectibleContracts: {},
          ignoredCollectibles: [],
        },
        CurrencyRateController: { currentCurrency: 'eur', nativeCurrency: 'ETH', conversionRate: 2000 },
        TransactionController: {
          transactions: [
            {
              ...{ id: payment.id, networkID: '1', status: 'confirmed', time: 1600000000000 },
              ...{ transaction: createPayment(addresses), transactionHash: payment.hash, rawTransaction: '0xf86c' },
            },
          ],
          methodData: {},
        },
        PhishingController: {},
      },
    },
    privacy: { approvedHosts: { 'harbor.example': true }, thirdPartyApiMode: true },
    analytics: { enabled: false },
    settings: { searchEngine: 'DuckDuckGo', lockTime: 30000 },
    user: { passwordSet: true, seedphraseBackedUp: true },
    _persist: { version: -1 },
  };
  // The state is serialized once, as a whole. `existingUser` is a separate entry beside it and
  // holds the text 'true', as these entries can only be strings.
  return { version: -1, files: {}, older: { 'persist:root': JSON.stringify(root), existingUser: 'true' } };
}

/**
 * The state has moved to a file, but `existingUser` is still in the older storage, so a reader
 * needs both places. Account names and the selection exist only in PreferencesController. The
 * token is in a flat list, without an account or chain as key.
 */
function createOfVersion40({ vault, addresses }: StoredWallet): StoredInstall {
  const own = { rpcUrl: network.rpcUrl, chainId: network.chainId, ticker: 'HOME', nickname: network.name };
  // The site is identified by its bare host here, while createLaterControllers uses the full
  // origin. The caveat lists only the second account, so the first is not shared with the site.
  const permission = {
    id: '1f4b1b54-5d1c-11ee-8c99-0242ac120002',
    parentCapability: 'eth_accounts',
    invoker: 'harbor.example',
    caveats: [{ type: 'restrictReturnedAccounts', value: [addresses[1]] }],
    date: 1695800000000,
  };
  const root = {
    engine: {
      backgroundState: {
        KeyringController: { vault },
        PreferencesController: { ...createPreferences(addresses), securityAlertsEnabled: true },
        NetworkController: {
          networkStatus: 'available',
          networkDetails: {},
          providerConfig: { type: 'mainnet', chainId: '0x1', ticker: 'ETH' },
          networkConfigurations: { '5d8b2f6e-6a9e-4d0b-9c6e-0b1f7e1f7a11': own },
        },
        AddressBookController: {
          addressBook: { '0x1': { [contact.address]: { ...contact, chainId: '0x1', memo: '', isEns: false } } },
        },
        TokensController: { tokens: [token], ignoredTokens: [], allTokens: {}, allIgnoredTokens: {} },
        CurrencyRateController: { currentCurrency: 'eur', currencyRates: { ETH: { conversionRate: 2000 } } },
        PermissionController: {
          subjects: { 'harbor.example': { origin: 'harbor.example', permissions: { eth_accounts: permission } } },
        },
        NftController: { allNfts: createNfts(addresses, '0x1') },
        TransactionController: createTransactions(addresses),
      },
    },
    collectibles: { favorites: createNfts(addresses, '1') },
    settings: { searchEngine: 'Google', lockTime: 30000 },
    user: { passwordSet: true, seedphraseBackedUp: true },
    security: { dataCollectionForMarketing: false },
    _persist: { version: 40 },
  };
  return { version: 40, files: { 'persist-root': JSON.stringify(root) }, older: { existingUser: 'true' } };
}

/**
 * Nothing is left in the older storage: `existingUser` now comes from the `user` slice. Account
 * names are stored twice, in AccountsController and in the identities of PreferencesController.
 */
function createOfVersion100({ vault, addresses }: StoredWallet): StoredInstall {
  const root = {
    ...createSlices(100),
    engine: {
      backgroundState: {
        ...createLaterControllers({ vault, addresses }),
        PreferencesController: { ...createPreferences(addresses), smartAccountOptIn: false },
        PerpsController: { isFirstTimeUser: { testnet: true, mainnet: true }, withdrawalRequests: [] },
        RatesController: { cryptocurrencies: ['btc'] },
      },
    },
  };
  return { version: 100, files: { 'persist-root': JSON.stringify(root) } };
}

/**
 * Each controller has its own file, and persist-root keeps only the slices, without an `engine`
 * key. PreferencesController carries no identities here, so names and the selected account can be
 * read only from AccountsController.
 */
function createOfVersion138(wallet: StoredWallet): StoredInstall {
  const controllers = { ...createLaterControllers(wallet), PreferencesController: { privacyMode: false } };
  // For example, the entry KeyringController with { vault } becomes the file
  // persist-KeyringController, whose text is the JSON of that object alone.
  const states = Object.entries(controllers).map(([name, state]) => [`persist-${name}`, JSON.stringify(state)]);
  return {
    version: 138,
    files: { ...Object.fromEntries(states), 'persist-root': JSON.stringify(createSlices(138)) },
  };
}

/**
 * The version is both stored and used to pick the search engine: 100 gives Google, 138 gives
 * Brave.
 */
const createSlices = (version: number) => ({
  settings: { searchEngine: version < 126 ? 'Google' : 'Brave', lockTime: 30000 },
  user: { existingUser: true, passwordSet: true, seedphraseBackedUp: true },
  onboarding: { completedOnboarding: true },
  security: { dataCollectionForMarketing: false, osAuthEnabled: false },
  _persist: { version },
});

/**
 * Identities are keyed by address, so two equal addresses would collapse into one entry with the
 * second name. Adding the index to the import time puts the second account one millisecond after
 * the first.
 */
const createPreferences = (addresses: StoredWallet['addresses']) => ({
  selectedAddress: addresses[1],
  identities: Object.fromEntries(
    addresses.map((address, index) => [
      address,
      { address, name: accountNames[index], importTime: 1600000000000 + index },
    ]),
  ),
  ipfsGateway: 'https://ipfs.io/ipfs/',
});

/**
 * The caller chooses the form of the chain id, '1' or '0x1'. The address after the spread replaces
 * the lowercase one with the same address in mixed case, so a comparison with storedInstallFacts
 * must ignore case.
 */
const createNfts = ([, owner]: StoredWallet['addresses'], chainId: string) => ({
  [owner]: { [chainId]: [{ ...nft, address: '0xBC4CA0EdA7647A8aB7C2061c2E118A18a936f13D', favorite: false }] },
});

/**
 * A plain transfer of 1 wei from the selected account; 0x5208 is 21000, the gas such a transfer
 * uses.
 */
const createPayment = ([, from]: StoredWallet['addresses']) => ({
  from,
  to: contact.address,
  value: '0x1',
  gas: '0x5208',
});

/**
 * Spreading `payment` stores the hash under `hash`, and the transfer goes under `txParams`;
 * createFirst uses `transactionHash` and `transaction` instead.
 */
const createTransactions = (addresses: StoredWallet['addresses']) => ({
  transactions: [
    {
      ...{ ...payment, chainId: '0x1', status: 'confirmed', time: 1600000000000 },
      txParams: createPayment(addresses),
    },
  ],
});

/**
 * Versions 100 and 138 share this state, so an edit here changes both installs.
 * PreferencesController is left to the callers, because its content differs between them.
 */
function createLaterControllers({ vault, addresses }: StoredWallet) {
  // Fixed ids let `selectedAccount` below point at the second account, and keep the output the
  // same for the same wallet.
  const ids = ['0b6f1d52-8b0f-4a39-9a35-3c6f0a4a6d01', '0b6f1d52-8b0f-4a39-9a35-3c6f0a4a6d02'] as const;
  const accounts = addresses.map((address, index) => {
    const metadata = { name: accountNames[index], importTime: 1600000000000 + index, keyring: { type: 'HD Key Tree' } };
    // The assertion holds because both tuples have two entries; a third address would need a third
    // id and name.
    const id = ids[index]!;
    return [id, { id, address, type: 'eip155:eoa', scopes: ['eip155:0'], options: {}, methods: [], metadata }];
  });
  // The braces in the endpoint URL are literal text, not a template, and are stored as they stand.
  const mainnet = {
    chainId: '0x1',
    name: 'Ethereum Mainnet',
    nativeCurrency: 'ETH',
    blockExplorerUrls: ['https://etherscan.io'],
    defaultBlockExplorerUrlIndex: 0,
    defaultRpcEndpointIndex: 0,
    rpcEndpoints: [{ type: 'nodara', networkClientId: 'mainnet', url: 'https://mainnet.example/v3/{nodaraProjectId}' }],
  };
  const own = {
    chainId: network.chainId,
    name: network.name,
    nativeCurrency: network.nativeCurrency,
    blockExplorerUrls: [],
    defaultRpcEndpointIndex: 0,
    rpcEndpoints: [{ type: 'custom', networkClientId: '7c0f7f0e-52d1-4f5a-8a4c-6a3d4c1f0b21', url: network.rpcUrl }],
  };
  // Scopes write the chain in decimal, so mainnet is eip155:1 here but 0x1 in the controllers.
  // Only the second account is granted, and the wallet scope names none.
  const scopes = { 'eip155:1': { accounts: [`eip155:1:${addresses[1]}`] }, 'wallet:eip155': { accounts: [] } };
  const permission = {
    id: '1f4b1b54-5d1c-41ee-8c99-0242ac120002',
    parentCapability: 'endowment:caip25',
    invoker: site,
    caveats: [
      {
        type: 'authorizedScopes',
        value: { requiredScopes: {}, optionalScopes: scopes, sessionProperties: {}, isMultichainOrigin: false },
      },
    ],
    date: 1755800000000,
  };
  // `selectedNetworkClientId` has to match the `networkClientId` of an endpoint above, here the
  // one of mainnet. Tokens are grouped by chain and then account, the reverse of the NFTs.
  return {
    KeyringController: { vault },
    AccountsController: { internalAccounts: { accounts: Object.fromEntries(accounts), selectedAccount: ids[1] } },
    NetworkController: {
      selectedNetworkClientId: 'mainnet',
      networkConfigurationsByChainId: { '0x1': mainnet, [network.chainId]: own },
      networksMetadata: {},
    },
    AddressBookController: {
      addressBook: { '0x1': { [contact.address]: { ...contact, chainId: '0x1', memo: '', isEns: false } } },
    },
    TokensController: { allTokens: { '0x1': { [addresses[1]]: [token] } } },
    CurrencyRateController: { currentCurrency: 'eur', currencyRates: {} },
    PermissionController: { subjects: { [site]: { origin: site, permissions: { 'endowment:caip25': permission } } } },
    NftController: { allNfts: createNfts(addresses, '0x1') },
    TransactionController: createTransactions(addresses),
    UserStorageController: { isBackupAndSyncEnabled: false },
  };
}
