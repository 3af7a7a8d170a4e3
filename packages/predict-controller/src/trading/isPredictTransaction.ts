import type { TransactionMeta } from '@nembra/transaction-controller';
import { PREDICT_BALANCE_CHAIN_ID } from '../constants';

/** Whether a transaction moves money of a trading wallet. The steps of its payment do not count. */
export const isPredictTransaction = ({ chainId, nestedTransactions = [], paysFor, type }: TransactionMeta): boolean =>
  !paysFor &&
  chainId === PREDICT_BALANCE_CHAIN_ID &&
  [type, ...nestedTransactions.map((call) => call.type)].some((one) => one?.startsWith('predict'));
