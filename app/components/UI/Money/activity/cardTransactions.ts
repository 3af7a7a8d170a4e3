/*
 * Links card purchases to on-chain activity and tells which of them concern the money account. The
 * transaction hashes of the funding sources drive both the index and the question whether a
 * purchase settled. Purchases without funding sources can be recognised only by the issuer's
 * decline message; otherwise a single source must match in both token and chain.
 */
import { type CardTransaction, CardTransactionStatus } from '@nembra/card-controller';
import { MONEY_ACCOUNT_DELEGATION_CAIP_CHAIN_ID, MONEY_ACCOUNT_DELEGATION_TOKEN_KEY } from '~/constants/money';
import { parseDeclineAttempt } from '~/util/card';

export type CardTransactionIndex = {
  /** Keys are lower-case hashes of the settlement transactions. */
  bySettlementHash: ReadonlyMap<string, CardTransaction>;
  /** Purchases that failed without moving money. */
  declined: readonly CardTransaction[];
};

/**
 * Sources with a blank hash are left out, so a purchase can have funding sources and still count
 * as unsettled.
 */
export const settlementHashesForCardTransaction = ({ fundingSources }: CardTransaction): string[] =>
  fundingSources.map(({ txHash }) => txHash.toLowerCase()).filter(Boolean);
export const isSettledCardTransaction = (transaction: CardTransaction): boolean =>
  settlementHashesForCardTransaction(transaction).length > 0;

/**
 * A purchase paid from two sources is found under both hashes; if two purchases share a hash, the
 * later one wins.
 */
export function classifyCardTransactionsForIndex(transactions: readonly CardTransaction[]): CardTransactionIndex {
  return {
    bySettlementHash: new Map(
      transactions.flatMap((one) => settlementHashesForCardTransaction(one).map((hash) => [hash, one] as const)),
    ),
    declined: transactions.filter(
      (one) => one.status === CardTransactionStatus.Failed && !isSettledCardTransaction(one),
    ),
  };
}

const messageOf = ({ declineReason }: CardTransaction): string =>
  declineReason && 'message' in declineReason ? declineReason.message : '';

export function isMoneyAccountDecline(transaction: CardTransaction): boolean {
  const attempt = parseDeclineAttempt(messageOf(transaction));
  // The parser returns upper-case names, so the token key is raised to match.
  return attempt?.network === 'MONAD' && attempt.symbol === MONEY_ACCOUNT_DELEGATION_TOKEN_KEY.toUpperCase();
}

/** Whether the purchase was paid, or should have been paid, from the money account. */
export const isMoneyAccountCardTransaction = (transaction: CardTransaction): boolean =>
  transaction.fundingSources.length === 0
    ? isMoneyAccountDecline(transaction)
    : transaction.fundingSources.some(
        ({ currency, chainId }) =>
          currency.toLowerCase() === MONEY_ACCOUNT_DELEGATION_TOKEN_KEY &&
          chainId === MONEY_ACCOUNT_DELEGATION_CAIP_CHAIN_ID,
      );
