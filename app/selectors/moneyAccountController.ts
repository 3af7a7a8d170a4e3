import { type MoneyAccount, parseVaultConfig, VAULT_CONFIG_FEATURE_FLAG_KEY } from '@nembra/money-account-controller';
import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';
import { selectRemoteFeatureFlags } from './featureFlagController';
import { selectPrimaryHDKeyring } from './keyringController';

const NO_ACCOUNTS: Record<string, MoneyAccount> = Object.freeze({});

export const selectMoneyAccounts = (state: RootState): Record<string, MoneyAccount> =>
  state.engine.backgroundState.MoneyAccountController?.moneyAccounts ?? NO_ACCOUNTS;

/** The money account of the wallet's first recovery phrase: the one that all screens and payments are about. */
export const selectPrimaryMoneyAccount = createSelector(
  [selectMoneyAccounts, (state: RootState) => selectPrimaryHDKeyring(state)?.metadata.id],
  (accounts, id): MoneyAccount | undefined =>
    id ? Object.values(accounts).find(({ options }) => options.entropy.id === id) : undefined,
);

/** Where the savings vault lies. Nothing while the flag is missing or malformed. */
export const selectMoneyAccountVaultConfig = createSelector(
  [(state: RootState) => selectRemoteFeatureFlags(state)[VAULT_CONFIG_FEATURE_FLAG_KEY]],
  (flag) => {
    try {
      return parseVaultConfig(flag);
    } catch {
      // The balance service has written down what is wrong with it.
      return undefined;
    }
  },
);

/** Whether others may send the account's calls for it. */
export const selectIsMoneyAccountUpgraded = (state: RootState, address: string | undefined): boolean =>
  state.engine.backgroundState.MoneyAccountUpgradeController?.upgrades[address?.toLowerCase() ?? '']?.outcome ===
  'done';

/** Whether there is an account, and somewhere for its money to go. */
export const selectIsMoneyAccountReady = (state: RootState): boolean =>
  selectPrimaryMoneyAccount(state) !== undefined && selectMoneyAccountVaultConfig(state) !== undefined;
