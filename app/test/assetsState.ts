import { getDefaultAccountTreeControllerState } from '@nembra/account-tree-controller';
import type { AssetInfo, AssetsControllerState, BalanceStatus } from '@nembra/assets-controller';
import { type CaipAssetType, type CaipChainId, getChainIdOfAsset, toChecksumAddress } from '@nembra/primitives';
import { sampleAccount, sampleSolanaAccount } from '@nembra/test-kit';
import { createStore } from '~/store/createStore';
import type { RootState } from '~/store/types';

export type SampleHolding = {
  id: CaipAssetType;
  info: AssetInfo;
  amount: string;
  price?: number;
  /** The price change of the last day, in percent. */
  change?: number;
  hidden?: boolean;
};

export const SAMPLE_GROUP_ID = 'entropy:sample/0';
export const USDC_ADDRESS = toChecksumAddress('0xa0b86991c6218b36c1d19d4a2e9eb0ce3606eb48');

const coin = (symbol: string, name: string, decimals = 18): AssetInfo => ({ type: 'native', symbol, name, decimals });

export const ETH: SampleHolding = {
  id: 'eip155:1/slip44:60',
  info: coin('ETH', 'Ethereum'),
  amount: '1.5',
  price: 2200,
  change: 10,
};
export const POL: SampleHolding = {
  id: 'eip155:137/slip44:966',
  info: coin('POL', 'Polygon'),
  amount: '1000',
  price: 0.4,
  change: -20,
};
export const USDC: SampleHolding = {
  id: `eip155:1/erc20:${USDC_ADDRESS.toLowerCase()}`,
  info: { type: 'erc20', symbol: 'USDC', name: 'USD Coin', decimals: 6 },
  amount: '250.5',
  price: 1,
  change: 0,
};
export const SOL: SampleHolding = {
  id: 'solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp/slip44:501',
  info: coin('SOL', 'Solana', 9),
  amount: '2',
  price: 150,
  change: 50,
};

/** Token number `index` of a long list. Its balance is higher for a higher index. */
export function sampleToken(index: number, chainId = 'eip155:1'): SampleHolding {
  return {
    id: `${chainId}/erc20:0x${(index + 0x1000).toString(16).padStart(40, '0')}` as CaipAssetType,
    info: { type: 'erc20', symbol: `T${index}`, name: `Token ${index}`, decimals: 18 },
    amount: String(index + 1),
    price: 1,
    change: 1,
  };
}

export function toAssetsState(
  holdings: SampleHolding[],
  statuses: Record<CaipChainId, BalanceStatus> = { 'eip155:1': 'fresh', 'eip155:137': 'fresh' },
): AssetsControllerState {
  const byId = <Value>(read: (holding: SampleHolding) => Value | undefined | false | 0) => {
    const values: Record<CaipAssetType, Value> = {};
    for (const holding of holdings) {
      const value = read(holding);
      if (value) values[holding.id] = value;
    }
    return values;
  };
  const balancesOn = (namespace: string) =>
    byId(({ id, amount }) => (getChainIdOfAsset(id).startsWith(namespace) ? { amount } : undefined));
  return {
    assetsBalance: {
      [sampleAccount.id]: balancesOn('eip155'),
      [sampleSolanaAccount.id]: { ...balancesOn('solana'), ...balancesOn('tron') },
    },
    assetsInfo: byId(({ info }) => info),
    assetsPrice: byId(
      ({ price, change }) => price && { price, pricePercentChange1d: change, lastUpdated: Date.now(), currency: 'usd' },
    ),
    assetPreferences: byId(({ hidden }) => hidden && { hidden }),
    customAssets: {},
    selectedCurrency: 'usd',
    balanceStatus: { [sampleAccount.id]: statuses },
    staleBalances: {},
    stalePrices: [],
  };
}

export type SampleWalletOptions = {
  /** Hex ids of EVM chains and CAIP-2 ids of the others. The default is Ethereum and Polygon. */
  enabled?: string[];
  settings?: Partial<RootState['settings']>;
  /** The state of further controllers. */
  controllers?: object;
};

/** The store's state for a wallet with one account, without an Engine. */
export function stateWithAssets(
  assets: AssetsControllerState,
  { enabled = ['0x1', '0x89'], settings, controllers }: SampleWalletOptions = {},
): RootState {
  const state = createStore().getState();
  const accounts = [sampleAccount, sampleSolanaAccount];
  const group = { id: SAMPLE_GROUP_ID, accounts: accounts.map(({ id }) => id), metadata: { name: 'Everyday' } };
  const enabledNetworkMap: Record<string, Record<string, boolean>> = {};
  for (const chainId of enabled) {
    const namespace = chainId.startsWith('0x') ? 'eip155' : chainId.slice(0, chainId.indexOf(':'));
    enabledNetworkMap[namespace] = { ...enabledNetworkMap[namespace], [chainId]: true };
  }
  const backgroundState = {
    AssetsController: assets,
    AccountsController: {
      internalAccounts: {
        accounts: Object.fromEntries(accounts.map((account) => [account.id, account])),
        selectedAccount: sampleAccount.id,
      },
    },
    AccountTreeController: {
      ...getDefaultAccountTreeControllerState(),
      accountTree: { wallets: { 'entropy:sample': { groups: { [SAMPLE_GROUP_ID]: group } } } },
      selectedAccountGroup: SAMPLE_GROUP_ID,
    },
    NetworkEnablementController: { enabledNetworkMap },
    ...controllers,
  };
  return {
    ...state,
    settings: { ...state.settings, ...settings },
    engine: { ...state.engine, backgroundState } as unknown as RootState['engine'],
  };
}
