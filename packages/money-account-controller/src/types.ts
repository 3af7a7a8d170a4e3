import type { AuthenticatedUserStorageServiceActions } from '@nembra/authenticated-user-storage';
import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  DataServiceInvalidateQueriesAction,
  Messenger,
} from '@nembra/controller-host';
import type { Delegation, DelegationControllerActions } from '@nembra/delegation-controller';
import type { KeyringControllerActions } from '@nembra/keyring-controller';
import type { NetworkControllerActions } from '@nembra/network-controller';
import type { Hex, KeyringAccount, KeyringAccountEntropy } from '@nembra/primitives';
import type { AuthenticationControllerActions } from '@nembra/profile-sync-controller';
import type {
  RemoteFeatureFlagControllerActions,
  RemoteFeatureFlagControllerEvents,
} from '@nembra/remote-feature-flag-controller';
import type { SignedAuthorization } from '@nembra/transaction-controller';

/** An account that can sign, but is in no list of accounts. */
export type MoneyAccount = Omit<KeyringAccount, 'address' | 'options'> & {
  address: Hex;
  /** `entropy.id` is the id of the recovery phrase's keyring. */
  options: { entropy: KeyringAccountEntropy };
};

export type MoneyAccountControllerState = {
  /** By the account's id; at most one for each recovery phrase. */
  moneyAccounts: Record<string, MoneyAccount>;
};

export type MoneyAccountControllerMethods = {
  /** Creates the missing accounts, one for each recovery phrase. The wallet must be unlocked. */
  init(): Promise<void>;
  /** Removes the accounts from the state. Their keyrings stay, so `init` finds the same accounts again. */
  clearState(): void;
};

export type MoneyAccountControllerActions =
  | ControllerGetStateAction<'MoneyAccountController', MoneyAccountControllerState>
  | ActionsOf<'MoneyAccountController', MoneyAccountControllerMethods>;
export type MoneyAccountControllerEvents = ControllerStateChangeEvent<
  'MoneyAccountController',
  MoneyAccountControllerState
>;
export type MoneyAccountControllerMessenger = Messenger<
  'MoneyAccountController',
  MoneyAccountControllerActions | KeyringControllerActions,
  MoneyAccountControllerEvents
>;

/** Decimal strings in kUSD's smallest unit. */
export type MoneyAccountBalance = {
  kusdBalance: string;
  vkusdValueInKusd: string;
  /** The sum of the other two. */
  totalBalance: string;
};
/** The money API, or the chain. */
export type BalanceSource = 'api' | 'rpc';
export type MoneyAccountSourcedBalance = MoneyAccountBalance & { source: BalanceSource; usedFallback: boolean };

/** Rates are fractions: 0.05 is five percent a year. */
export type VaultApy = {
  apy: number;
  timestamp: string;
  aggregationPeriod?: string;
  chainAllocation?: Record<string, number>;
  fees?: number;
  globalApyBreakdown?: { fee?: number; maturityApy?: number; realApy?: number };
  performanceFees?: number;
  realApyBreakdown?: { allocation?: number; apy?: number; apyNet?: number; chain?: string; protocol?: string }[];
};

export type MoneyAccountBalanceServiceMethods = {
  /** The balance for the screens: from the chain, or from the money API when the node does not answer. */
  fetchBalanceWithFallback(address: string): Promise<MoneyAccountSourcedBalance>;
  getKusdBalance(address: string): Promise<{ balance: string }>;
  getMoneyAccountBalance(address: string): Promise<MoneyAccountBalance>;
  /** The account's shares of the vault. */
  getVkusdBalance(address: string): Promise<{ balance: string }>;
  /** The value of one share. */
  getExchangeRate(options?: { staleTime?: number }): Promise<{ rate: string }>;
  getKusdEquivalentValue(address: string): Promise<{ balanceOfInAssets: string }>;
  getVaultApy(): Promise<VaultApy>;
};
export type MoneyAccountBalanceServiceActions =
  | ActionsOf<'MoneyAccountBalanceService', MoneyAccountBalanceServiceMethods>
  | DataServiceInvalidateQueriesAction<'MoneyAccountBalanceService'>;
export type MoneyAccountBalanceServiceMessenger = Messenger<
  'MoneyAccountBalanceService',
  | MoneyAccountBalanceServiceActions
  | MoneyAccountApiDataServiceActions
  | NetworkControllerActions
  | RemoteFeatureFlagControllerActions,
  RemoteFeatureFlagControllerEvents
>;

export type MoneyPositions = {
  balance?: { kusd_balance: string; vkusd_value_in_kusd: string; total_balance: string } | null;
};

/** The account's earnings in the period, in kUSD's smallest unit. */
export type MoneyInterest = { interest: string };

/** One entry of the account's history at the back end. */
export type MoneyApiActivity = {
  hash: Hex;
  /** In milliseconds. */
  time: number;
  /** The app knows "card", "cashback" and "refund"; there may be others. */
  kind: string;
  /** In the token's smallest unit. */
  amount: string;
  token: { symbol: string; decimals: number };
  chainId: Hex;
};
export type MoneyHistoryPage = { items: MoneyApiActivity[]; nextCursor?: string };

export type MoneyRateHistory = { rates: { time: number; rate: string }[] };

export type MoneyAccountApiDataServiceMethods = {
  fetchPositions(address: string): Promise<MoneyPositions>;
  /** `window` is "month" or "lifetime". */
  fetchInterest(
    address: string,
    options: { vaultAddress: string; window: string; chainId?: number },
  ): Promise<MoneyInterest>;
  /** Newest first. A page's `nextCursor` loads the next one. */
  fetchHistory(
    address: string,
    options?: { vaultAddress?: string; chainId?: number; limit?: number; cursor?: string },
  ): Promise<MoneyHistoryPage>;
  fetchRateHistory(
    vaultAddress: string,
    options?: { chainId?: number; from?: string; to?: string },
  ): Promise<MoneyRateHistory>;
};
export type MoneyAccountApiDataServiceActions =
  | ActionsOf<'MoneyAccountApiDataService', MoneyAccountApiDataServiceMethods>
  | DataServiceInvalidateQueriesAction<'MoneyAccountApiDataService'>;
export type MoneyAccountApiDataServiceMessenger = Messenger<
  'MoneyAccountApiDataService',
  MoneyAccountApiDataServiceActions | AuthenticationControllerActions,
  never
>;

/** The service that upgrades money accounts, and moves incoming money into the vault. */
export type KravoApiServiceMethods = {
  associateAddress(body: { signature: string; timestamp: number; address: Hex }): Promise<{ status: string }>;
  /** The user's addresses. */
  getAssociatedAddresses(): Promise<{ address: Hex }[]>;
  createUpgrade(body: { address: Hex; chainId: Hex; authorization: SignedAuthorization }): Promise<{ status: string }>;
  getUpgrades(address: string): Promise<{ address: Hex; chainId: Hex; status: string }[]>;
  verifyDelegation(body: { chainId: Hex; signedDelegation: Delegation }): Promise<{ valid: boolean }>;
  createIntents(body: { address: Hex; chainId: Hex; intents: { kind: string }[] }): Promise<KravoIntent[]>;
  getIntentsByAddress(address: string): Promise<KravoIntent[]>;
  createWithdrawal(body: { address: Hex; chainId: Hex; amount: string }): Promise<{ id: string; status: string }>;
  getServiceDetails(chainIds: readonly string[]): Promise<{ chainId: Hex; delegationContract: Hex; redeemer: Hex }[]>;
};
export type KravoIntent = { id: string; chainId: Hex; kind: string };
export type KravoApiServiceActions =
  ActionsOf<'KravoApiService', KravoApiServiceMethods> | DataServiceInvalidateQueriesAction<'KravoApiService'>;
export type KravoApiServiceMessenger = Messenger<
  'KravoApiService',
  KravoApiServiceActions | AuthenticationControllerActions,
  never
>;

export type MoneyAccountUpgradeControllerState = {
  /** By the account's address in lower case: the vault and contract of the last upgrade, and whether it succeeded. */
  upgrades: Record<string, { target: string; outcome: 'done' | 'impossible' }>;
};
export type MoneyAccountUpgradeControllerMethods = {
  upgrade(address: Hex, isWanted?: () => boolean): Promise<void>;
  clearState(): void;
};
export type MoneyAccountUpgradeControllerActions =
  | ControllerGetStateAction<'MoneyAccountUpgradeController', MoneyAccountUpgradeControllerState>
  | ActionsOf<'MoneyAccountUpgradeController', MoneyAccountUpgradeControllerMethods>;
export type MoneyAccountUpgradeControllerEvents = ControllerStateChangeEvent<
  'MoneyAccountUpgradeController',
  MoneyAccountUpgradeControllerState
>;
export type MoneyAccountUpgradeControllerMessenger = Messenger<
  'MoneyAccountUpgradeController',
  | MoneyAccountUpgradeControllerActions
  | AuthenticatedUserStorageServiceActions
  | DelegationControllerActions
  | KeyringControllerActions
  | KravoApiServiceActions
  | NetworkControllerActions,
  MoneyAccountUpgradeControllerEvents
>;
