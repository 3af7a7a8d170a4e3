import { BaseController, type Messenger } from '@nembra/controller-host';
import type { Hex } from '@nembra/primitives';
import type {
  GasFeePreference,
  PreferencesControllerActions,
  PreferencesControllerEvents,
  PreferencesControllerMethods,
  PreferencesControllerState,
  TokenSortConfig,
} from './types';

export type PreferencesControllerMessenger = Messenger<
  'PreferencesController',
  PreferencesControllerActions,
  PreferencesControllerEvents
>;

export const getDefaultPreferencesControllerState = (): PreferencesControllerState => ({
  advancedGasFee: {},
  dismissSmartAccountSuggestionEnabled: false,
  displayNftMedia: true,
  // Empty: the app's own gateway.
  ipfsGateway: '',
  isIpfsGatewayEnabled: true,
  isMultiAccountBalancesEnabled: true,
  privacyMode: false,
  securityAlertsEnabled: true,
  showMultiRpcModal: false,
  showTestNetworks: false,
  smartAccountOptIn: false,
  smartTransactionsOptInStatus: true,
  tokenNetworkFilter: {},
  tokenSortConfig: { key: 'tokenFiatAmount', order: 'dsc', sortCallback: 'stringNumeric' },
  useNftDetection: false,
  useSafeChainsListValidation: true,
  useTokenDetection: true,
  useTransactionSimulations: true,
});

const setting = { persist: true, includeInStateLogs: true, includeInDebugSnapshot: true, usedInUi: true };
const metadata = {
  // Contains the user's addresses.
  advancedGasFee: { ...setting, includeInDebugSnapshot: false },
  dismissSmartAccountSuggestionEnabled: setting,
  displayNftMedia: setting,
  ipfsGateway: { ...setting, includeInDebugSnapshot: false },
  isIpfsGatewayEnabled: setting,
  isMultiAccountBalancesEnabled: setting,
  privacyMode: setting,
  securityAlertsEnabled: setting,
  showMultiRpcModal: setting,
  showTestNetworks: setting,
  smartAccountOptIn: setting,
  smartTransactionsOptInStatus: setting,
  tokenNetworkFilter: setting,
  tokenSortConfig: setting,
  useNftDetection: setting,
  useSafeChainsListValidation: setting,
  useTokenDetection: setting,
  useTransactionSimulations: setting,
};

/** Keeps the user's settings for the wallet. */
export class PreferencesController
  extends BaseController<'PreferencesController', PreferencesControllerState, PreferencesControllerMessenger>
  implements PreferencesControllerMethods
{
  constructor({
    messenger,
    state,
  }: {
    messenger: PreferencesControllerMessenger;
    state?: Partial<PreferencesControllerState>;
  }) {
    super({
      name: 'PreferencesController',
      metadata,
      messenger,
      state: { ...getDefaultPreferencesControllerState(), ...state },
    });
    messenger.registerMethodActionHandlers(this, [
      'setAdvancedGasFee',
      'setDismissSmartAccountSuggestionEnabled',
      'setDisplayNftMedia',
      'setIpfsGateway',
      'setIsIpfsGatewayEnabled',
      'setIsMultiAccountBalancesEnabled',
      'setPrivacyMode',
      'setSecurityAlertsEnabled',
      'setShowMultiRpcModal',
      'setShowTestNetworks',
      'setSmartAccountOptIn',
      'setSmartTransactionsOptInStatus',
      'setTokenNetworkFilter',
      'setTokenSortConfig',
      'setUseNftDetection',
      'setUseSafeChainsListValidation',
      'setUseTokenDetection',
      'setUseTransactionSimulations',
    ]);
  }

  setAdvancedGasFee({
    account,
    chainId,
    gasFeePreferences,
  }: {
    account: string;
    chainId: Hex;
    gasFeePreferences: GasFeePreference;
  }): void {
    const { advancedGasFee } = this.state;
    const feesOfChain = { ...advancedGasFee[chainId], [account.toLowerCase()]: gasFeePreferences };
    this.#set({ advancedGasFee: { ...advancedGasFee, [chainId]: feesOfChain } });
  }

  /** Deletes the settings of single accounts, and keeps those of the whole wallet. */
  forgetAccounts(): void {
    this.#set({ advancedGasFee: {} });
  }

  setDismissSmartAccountSuggestionEnabled(dismissSmartAccountSuggestionEnabled: boolean): void {
    this.#set({ dismissSmartAccountSuggestionEnabled });
  }

  setDisplayNftMedia(displayNftMedia: boolean): void {
    this.#set({ displayNftMedia });
  }

  setIpfsGateway(ipfsGateway: string): void {
    this.#set({ ipfsGateway });
  }

  setIsIpfsGatewayEnabled(isIpfsGatewayEnabled: boolean): void {
    this.#set({ isIpfsGatewayEnabled });
  }

  setIsMultiAccountBalancesEnabled(isMultiAccountBalancesEnabled: boolean): void {
    this.#set({ isMultiAccountBalancesEnabled });
  }

  setPrivacyMode(privacyMode: boolean): void {
    this.#set({ privacyMode });
  }

  setSecurityAlertsEnabled(securityAlertsEnabled: boolean): void {
    this.#set({ securityAlertsEnabled });
  }

  setShowMultiRpcModal(showMultiRpcModal: boolean): void {
    this.#set({ showMultiRpcModal });
  }

  setShowTestNetworks(showTestNetworks: boolean): void {
    this.#set({ showTestNetworks });
  }

  setSmartAccountOptIn(smartAccountOptIn: boolean): void {
    this.#set({ smartAccountOptIn });
  }

  setSmartTransactionsOptInStatus(smartTransactionsOptInStatus: boolean): void {
    this.#set({ smartTransactionsOptInStatus });
  }

  setTokenNetworkFilter(tokenNetworkFilter: Record<string, boolean>): void {
    this.#set({ tokenNetworkFilter });
  }

  setTokenSortConfig(tokenSortConfig: TokenSortConfig): void {
    this.#set({ tokenSortConfig });
  }

  setUseNftDetection(useNftDetection: boolean): void {
    this.#set({ useNftDetection });
  }

  setUseSafeChainsListValidation(useSafeChainsListValidation: boolean): void {
    this.#set({ useSafeChainsListValidation });
  }

  setUseTokenDetection(useTokenDetection: boolean): void {
    this.#set({ useTokenDetection });
  }

  setUseTransactionSimulations(useTransactionSimulations: boolean): void {
    this.#set({ useTransactionSimulations });
  }

  #set(choice: Partial<PreferencesControllerState>): void {
    this.update((state) => {
      Object.assign(state, choice);
    });
  }
}
