/** The money accounts, what they hold and earn, and the service that upgrades them. */
export { isMoneyKeyring } from '@nembra/keyring-controller';
export {
  controllerName,
  getDefaultMoneyAccountControllerState,
  MoneyAccountController,
} from './MoneyAccountController';
export type * from './types';
export {
  parseVaultConfig,
  VAULT_CONFIG_FEATURE_FLAG_KEY,
  type VaultConfig,
  VaultConfigStruct,
  VaultConfigValidationError,
} from './vaultConfig';
