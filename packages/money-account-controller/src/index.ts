/** Keeps money accounts with their balance and earnings, and upgrades them for the savings vault. */

export { isMoneyKeyring } from '@nembra/keyring-controller';
export {
  DEFAULT_STALE_TIME_MS,
  Env,
  MoneyAccountApiDataService,
  MoneyAccountApiResponseValidationError,
} from './api/MoneyAccountApiDataService';
export { MoneyHistoryPageSchema } from './api/schemas';
export {
  MoneyAccountBalanceFetchError,
  MoneyAccountBalanceUnavailableError,
  MoneyAccountBalanceValidationError,
  VaultConfigNotAvailableError,
  VedaResponseValidationError,
} from './balance/errors';
export { MoneyAccountBalanceService } from './balance/MoneyAccountBalanceService';
export { convertAprToApy, normalizeVaultApyResponse, VaultApyRawResponseStruct } from './balance/vaultApy';
export { KravoApiService } from './kravo/KravoApiService';
export { KravoApiConfigStruct, parseKravoApiConfig } from './kravo/schemas';
export {
  controllerName,
  getDefaultMoneyAccountControllerState,
  MoneyAccountController,
} from './MoneyAccountController';
export type * from './types';
export { makeHasVedaRedeemerCaveat } from './upgrade/delegations';
export {
  isMoneyAccountUpgradeStepError,
  isTerminalMoneyAccountUpgradeError,
  MoneyAccountUpgradeStepError,
  TerminalUpgradeError,
} from './upgrade/errors';
export {
  getDefaultMoneyAccountUpgradeControllerState,
  MoneyAccountUpgradeController,
} from './upgrade/MoneyAccountUpgradeController';
export type { UpgradePlan } from './upgrade/steps';
export {
  parseVaultConfig,
  VAULT_CONFIG_FEATURE_FLAG_KEY,
  type VaultConfig,
  VaultConfigStruct,
  VaultConfigValidationError,
} from './vaultConfig';
