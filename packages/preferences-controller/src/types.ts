/*
 * Declares the shape of the saved settings, the setters that change them and the messages derived
 * from both. The state type feeds the get-state action and the change event, while the method map
 * feeds the remaining actions through `ActionsOf`. Each setter therefore needs its signature only
 * in the map.
 */
import type { ActionsOf, ControllerGetStateAction, ControllerStateChangeEvent } from '@nembra/controller-host';
import type { Hex } from '@nembra/primitives';

/** The fees that the user chose for an account on a chain. Amounts are decimal strings in gwei. */
export type GasFeePreference = {
  /**
   * Required, whereas the three amounts are optional, so a reader has to handle a level that comes
   * without any amount.
   */
  userFeeLevel: string;
  maxBaseFee?: string;
  priorityFee?: string;
  gasPrice?: string;
};

/**
 * The descending order is spelled `dsc`, so a comparison with "desc" never matches. `sortCallback`
 * is a string and not a function, which keeps the config plain data.
 */
export type TokenSortConfig = { key: string; order: 'asc' | 'dsc'; sortCallback: string };

export type PreferencesControllerState = {
  /** By chain id, then by lower-case address. */
  advancedGasFee: Record<Hex, Record<string, GasFeePreference>>;
  dismissSmartAccountSuggestionEnabled: boolean;
  displayNftMedia: boolean;
  ipfsGateway: string;
  isIpfsGatewayEnabled: boolean;
  isMultiAccountBalancesEnabled: boolean;
  privacyMode: boolean;
  securityAlertsEnabled: boolean;
  showMultiRpcModal: boolean;
  showTestNetworks: boolean;
  smartAccountOptIn: boolean;
  smartTransactionsOptInStatus: boolean;
  /** The chains whose tokens are shown. */
  tokenNetworkFilter: Record<string, boolean>;
  tokenSortConfig: TokenSortConfig;
  useNftDetection: boolean;
  useSafeChainsListValidation: boolean;
  useTokenDetection: boolean;
  useTransactionSimulations: boolean;
};

export type PreferencesControllerMethods = {
  /**
   * `account` is accepted in any case, but `advancedGasFee` is keyed by lower-case address: a
   * checksummed key would miss the stored entry.
   */
  setAdvancedGasFee(preference: { account: string; chainId: Hex; gasFeePreferences: GasFeePreference }): void;
  setDismissSmartAccountSuggestionEnabled(dismissed: boolean): void;
  setDisplayNftMedia(enabled: boolean): void;
  setIpfsGateway(url: string): void;
  setIsIpfsGatewayEnabled(enabled: boolean): void;
  setIsMultiAccountBalancesEnabled(enabled: boolean): void;
  setPrivacyMode(enabled: boolean): void;
  setSecurityAlertsEnabled(enabled: boolean): void;
  setShowMultiRpcModal(show: boolean): void;
  setShowTestNetworks(show: boolean): void;
  setSmartAccountOptIn(enabled: boolean): void;
  setSmartTransactionsOptInStatus(enabled: boolean): void;
  setTokenNetworkFilter(filter: Record<string, boolean>): void;
  setTokenSortConfig(config: TokenSortConfig): void;
  setUseNftDetection(enabled: boolean): void;
  setUseSafeChainsListValidation(enabled: boolean): void;
  setUseTokenDetection(enabled: boolean): void;
  setUseTransactionSimulations(enabled: boolean): void;
};

/**
 * The controller's name is repeated in both actions and in the event below, and has to stay the
 * same in all three.
 */
export type PreferencesControllerActions =
  | ControllerGetStateAction<'PreferencesController', PreferencesControllerState>
  | ActionsOf<'PreferencesController', PreferencesControllerMethods>;

export type PreferencesControllerEvents = ControllerStateChangeEvent<
  'PreferencesController',
  PreferencesControllerState
>;
