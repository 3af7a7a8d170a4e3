import { selectBalanceByWallet } from '~/selectors/assets/balances';
import type { RootState } from '~/store/types';
import { selectIsValued } from './selectIsValued';

/** What the accounts of a wallet are worth together. Nothing until each has been read: the sum of some would pass for the whole. */
export function selectWalletWorth(walletId: string) {
  const selectBalance = selectBalanceByWallet(walletId);
  return (state: RootState) => {
    const balance = selectBalance(state);
    const isComplete = Object.entries(balance.groups).every(
      ([id, group]) => group.totalBalanceInUserCurrency > 0 || selectIsValued(state, id),
    );
    return isComplete && balance.totalBalanceInUserCurrency > 0 ? balance : undefined;
  };
}
