import { type Hex, isEvmAccountType, isSameHex } from '@nembra/primitives';
import { useMemo } from 'react';
import { useSelector, useStore } from 'react-redux';
import { createSelector } from 'reselect';
import { Engine } from '~/core/Engine';
import { strings } from '~/locales/i18n';
import {
  useConfirmationContext,
  useTransactionMetadataOrThrow,
  useTransactionPayingAccount,
} from '~/screens/Confirmations';
import { selectInternalAccountsById } from '~/selectors/accountsController';
import { selectAccountWallets, selectFullAccountGroupNames } from '~/selectors/accountTreeController';
import { selectPayTokens } from '~/selectors/payTokens';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import type { RootState } from '~/store/types';
import { formatUsd } from '~/util/amounts';
import { AppLogger } from '~/util/logger';
import { useIsMoneyAccountChosen } from '../moneyAccount/useMoneyAccountPayment';
import { useTransactionPayWithdraw } from '../state/payState';
import { AccountPickerRowContent } from './AccountPickerRowContent';

const selectPayers = createSelector(
  [selectAccountWallets, selectInternalAccountsById, selectFullAccountGroupNames],
  (wallets, accounts, names) =>
    wallets
      .flatMap(({ groups }) => Object.values(groups))
      .flatMap((group) =>
        group.accounts
          .map((id) => accounts[id])
          .filter((account) => account !== undefined && isEvmAccountType(account.type))
          .map((account) => ({ id: account?.address ?? '', name: names.get(group.id) ?? group.metadata.name })),
      ),
);

/** Selects the account that pays. A withdrawal always uses its own account. */
export function PayAccountSelector() {
  const store = useStore<RootState>();
  const transaction = useTransactionMetadataOrThrow();
  const { isAnswering } = useConfirmationContext();
  const { isWithdraw } = useTransactionPayWithdraw();
  const isFromSavings = useIsMoneyAccountChosen() && !isWithdraw;
  const payer = useTransactionPayingAccount();
  const payers = useSelector(selectPayers);
  const isPrivate = useSelector(selectPrivacyMode);
  const { id: transactionId, txParams } = transaction;

  const choose = (address: string) => {
    if (isSameHex(address, payer)) return;
    const accountOverride = isSameHex(address, txParams.from) ? undefined : (address as Hex);
    const { AccountsController, AssetsController, TransactionPayController } = Engine.context;
    TransactionPayController.updateTransactionConfig({ transactionId, accountOverride });
    // The wallet only keeps the balances of selected accounts up to date, so read this one now.
    const account = AccountsController.getAccountByAddress(address);
    if (account) {
      AssetsController.getAssets([account], { forceUpdate: true }).catch((error) =>
        AppLogger.log("Failed to read the paying account's assets", error),
      );
    }
  };
  const formatBalance = useMemo(
    () =>
      ({ id }: { id: string }) => {
        const worth = selectPayTokens(store.getState(), id).reduce((sum, { balanceUsd = 0 }) => sum + balanceUsd, 0);
        return isPrivate ? undefined : formatUsd(worth);
      },
    [store, isPrivate],
  );
  // The payment method already names the money account.
  if (isFromSavings) return null;
  return (
    <AccountPickerRowContent
      label={strings('pay.from')}
      accounts={payers}
      selectedId={payer}
      onSelect={isWithdraw || isAnswering ? undefined : choose}
      formatBalance={formatBalance}
    />
  );
}
