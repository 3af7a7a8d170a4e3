import { selectBalanceByWallet } from '~/selectors/assets/balances';
import type { RootState } from '~/store/types';
import { selectIsGroupRead, selectIsValued } from './valueKnowledge';

/** The total value of a wallet's accounts. Undefined until all are loaded: a partial sum would look like the total. */
export function selectWalletWorth(walletId: string) {
  const selectBalance = selectBalanceByWallet(walletId);
  return (state: RootState) => {
    const balance = selectBalance(state);
    const isComplete = Object.entries(balance.groups).every(
      ([id, group]) => selectIsGroupRead(state, id) && selectIsValued(state, id, group.totalBalanceInUserCurrency),
    );
    return isComplete && balance.totalBalanceInUserCurrency > 0 ? balance : undefined;
  };
}
