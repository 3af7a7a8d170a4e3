import { type TransactionMeta, TransactionStatus, TransactionType } from '@nembra/transaction-controller';
import { createSelector } from 'reselect';
import { resolveTransactionType } from '~/util/pay';
import { selectAssetsBalance } from './assets/assetsState';
import { selectAllNfts } from './nftController';
import { selectTransactions } from './transactionController';

const DEPOSITS = [
  TransactionType.moneyAccountDeposit,
  TransactionType.perpsDeposit,
  TransactionType.perpsDepositAndOrder,
  TransactionType.predictDeposit,
  TransactionType.predictDepositAndOrder,
];

/**
 * Whether any account holds a coin, a token or an NFT, with or without a known price, or has deposited money where its
 * balances do not show it: in the money account, on the exchange for perps or on the prediction market.
 */
export const selectHasFunds = createSelector(
  [selectAssetsBalance, selectAllNfts, selectTransactions],
  (balancesByAccount, allNfts, transactions) => {
    const hasAssets = Object.values(balancesByAccount).some((balances) =>
      Object.values(balances).some(({ amount }) => Number(amount) > 0),
    );
    const nfts = Object.values(allNfts).flatMap((chains) => Object.values(chains).flat());
    return hasAssets || nfts.some(({ isCurrentlyOwned }) => isCurrentlyOwned) || transactions.some(isDeposit);
  },
);

const isDeposit = (transaction: TransactionMeta): boolean =>
  transaction.status === TransactionStatus.confirmed && resolveTransactionType(transaction, DEPOSITS) !== undefined;
