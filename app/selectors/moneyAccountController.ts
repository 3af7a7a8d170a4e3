import { type MoneyAccount, parseVaultConfig, VAULT_CONFIG_FEATURE_FLAG_KEY } from '@nembra/money-account-controller';
import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';
import { selectRemoteFeatureFlags } from './featureFlagController';
import { selectPrimaryHDKeyring } from './keyringController';

const NO_ACCOUNTS: Record<string, MoneyAccount> = Object.freeze({});

export const selectMoneyAccounts = (state: RootState): Record<string, MoneyAccount> =>
  state.engine.backgroundState.MoneyAccountController?.moneyAccounts ?? NO_ACCOUNTS;

/** The money account of the wallet's first recovery phrase, which all screens and payments use. */
export const selectPrimaryMoneyAccount = createSelector(
  [selectMoneyAccounts, (state: RootState) => selectPrimaryHDKeyring(state)?.metadata.id],
  (accounts, id): MoneyAccount | undefined =>
    id ? Object.values(accounts).find(({ options }) => options.entropy.id === id) : undefined,
);

/** The savings vault's configuration. Undefined if the flag is missing or malformed. */
export const selectMoneyAccountVaultConfig = createSelector(
  [(state: RootState) => selectRemoteFeatureFlags(state)[VAULT_CONFIG_FEATURE_FLAG_KEY]],
  (flag) => {
    try {
      return parseVaultConfig(flag);
    } catch {
      // The balance service already logs what is wrong with the flag.
      return undefined;
    }
  },
);

/** How the account's upgrade has ended. Undefined until then. */
export const selectMoneyAccountUpgradeOutcome = (state: RootState, address: string | undefined) =>
  state.engine.backgroundState.MoneyAccountUpgradeController?.upgrades[address?.toLowerCase() ?? '']?.outcome;

/** Whether the account has been upgraded, so that others can submit its calls. */
export const selectIsMoneyAccountUpgraded = (state: RootState, address: string | undefined): boolean =>
  selectMoneyAccountUpgradeOutcome(state, address) === 'done';

/** Whether the money account and its savings vault are both available. */
export const selectIsMoneyAccountReady = (state: RootState): boolean =>
  selectPrimaryMoneyAccount(state) !== undefined && selectMoneyAccountVaultConfig(state) !== undefined;
