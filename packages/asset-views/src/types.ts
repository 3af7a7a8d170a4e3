import type {
  AccountTrackerControllerState,
  AssetsControllerState,
  CurrencyRateControllerState,
  TokenBalancesControllerState,
  TokenRatesControllerState,
  TokensControllerState,
} from '@nembra/asset-records';
import type { CaipAssetType, CaipChainId, Hex, InternalAccount, KeyringAccountType } from '@nembra/primitives';

export type AccountsById = Record<string, Pick<InternalAccount, 'id' | 'address' | 'type'>>;
export type NativeCurrencies = Record<Hex, { nativeCurrency: string }>;

/** The named fields of the assets state. */
export type AssetFields<Field extends keyof AssetsControllerState> = Pick<AssetsControllerState, Field>;

/** EVM chains under "eip155" by hex id, the others under their namespace by CAIP-2 id. */
export type EnabledNetworkMap = Record<string, Record<string, boolean>>;

export type AccountTreeView = {
  accountTree: { wallets: Record<string, { groups: Record<string, { accounts: readonly string[] }> }> };
};
export type AccountsView = { internalAccounts: { accounts: AccountsById } };

// EVM assets by address. Chain ids are hex, balances hex texts in smallest units.

export type AccountsByChainId = AccountTrackerControllerState['accountsByChainId'];
export type AllTokens = TokensControllerState['allTokens'];
export type AllIgnoredTokens = TokensControllerState['allIgnoredTokens'];
export type TokenBalances = TokenBalancesControllerState['tokenBalances'];
export type MarketDataByChain = TokenRatesControllerState['marketData'];
export type CurrencyRates = CurrencyRateControllerState['currencyRates'];

// The assets of the other chains, by account id and asset id. Amounts are decimal texts in whole units.

export type MultichainBalance = { amount: string; unit: string };
export type MultichainBalances = Record<string, Record<CaipAssetType, MultichainBalance>>;
export type AssetIdsByAccount = Record<string, CaipAssetType[]>;

export type MultichainAssetMetadata = {
  name: string;
  symbol: string;
  iconUrl?: string;
  fungible: true;
  units: { name: string; symbol: string; decimals: number }[];
};
export type MultichainAssetsMetadata = Record<CaipAssetType, MultichainAssetMetadata>;

export type MultichainConversionRate = {
  /** The price of one whole unit, in the user's currency. */
  rate: string;
  conversionTime?: number;
  /** Percent changes by ISO-8601 duration, such as "P1D". */
  marketData?: { pricePercentChange?: Record<string, number | undefined> };
};
export type MultichainConversionRates = Record<CaipAssetType, MultichainConversionRate>;

/** An asset of an account, with everything that a list shows. */
export type AggregatedAsset = {
  accountType: KeyringAccountType;
  accountId: string;
  /** On EVM chains the token's address, or `getNativeTokenAddress`; elsewhere the CAIP-19 id. */
  assetId: Hex | CaipAssetType;
  /** On EVM chains only. */
  address?: Hex;
  isNative: boolean;
  isStaked?: boolean;
  name: string;
  symbol: string;
  image: string;
  decimals: number;
  /** In smallest units. */
  rawBalance: Hex;
  /** In whole units. */
  balance: string;
  /** Absent without a price. On EVM chains `conversionRate` is the native coin's, not the token's. */
  fiat?: { balance: number; currency: string; conversionRate: number };
  chainId: Hex | CaipChainId;
};
export type AssetsByChain = Record<string, AggregatedAsset[]>;
export type AssetsByAccountGroup = Record<string, AssetsByChain>;

export type GroupBalanceRecord = {
  walletId: string;
  groupId: string;
  totalBalanceInUserCurrency: number;
  userCurrency: string;
};
export type WalletBalanceRecord = Omit<GroupBalanceRecord, 'groupId'> & { groups: Record<string, GroupBalanceRecord> };
export type AllWalletsBalance = { wallets: Record<string, WalletBalanceRecord>; userCurrency: string };

export type BalanceChangePeriod = '1h' | '1d' | '7d' | '14d' | '30d' | '200d' | '1y';

export type BalanceChangeRecord = {
  period: BalanceChangePeriod;
  currentTotalInUserCurrency: number;
  previousTotalInUserCurrency: number;
  amountChangeInUserCurrency: number;
  /** In percent: 1.5 is 1.5 %. */
  percentChange: number;
  userCurrency: string;
};
