import { type CardTransaction, CardTransactionStatus } from '@nembra/card-controller';
import { MONEY_ACCOUNT_DELEGATION_CAIP_CHAIN_ID, MONEY_ACCOUNT_DELEGATION_TOKEN_KEY } from '~/constants/money';
import { strings } from '~/locales/i18n';

export type CardTransactionIndex = {
  /** Keys are lower-case hashes of the settlement transactions. */
  bySettlementHash: ReadonlyMap<string, CardTransaction>;
  /** Purchases that failed without moving money. */
  declined: readonly CardTransaction[];
};

export const settlementHashesForCardTransaction = ({ fundingSources }: CardTransaction): string[] =>
  fundingSources.map(({ txHash }) => txHash.toLowerCase()).filter(Boolean);
export const isSettledCardTransaction = (transaction: CardTransaction): boolean =>
  settlementHashesForCardTransaction(transaction).length > 0;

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

const ATTEMPT =
  /you attempted this\s{1,9}([a-z\d-]{1,40})\s{1,9}transaction with a balance of\s{1,9}[\d.,]{1,40}\s{1,9}([a-z\d]{1,40})/i;

/** The network and token that lacked the money, read from the issuer's message. */
export function parseDeclineAttempt(message: string): { network: string; symbol: string } | undefined {
  const [, network, symbol] = ATTEMPT.exec(message) ?? [];
  return network && symbol ? { network: network.toUpperCase(), symbol: symbol.toUpperCase() } : undefined;
}

const messageOf = ({ declineReason }: CardTransaction): string =>
  declineReason && 'message' in declineReason ? declineReason.message : '';

export function isMoneyAccountDecline(transaction: CardTransaction): boolean {
  const attempt = parseDeclineAttempt(messageOf(transaction));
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

export function getCardDeclineReasonLabel(transaction: CardTransaction): string | undefined {
  const message = messageOf(transaction);
  if (!message) return undefined;
  return parseDeclineAttempt(message) ? strings('card.transactions.decline_reasons.insufficient_funds') : message;
}
