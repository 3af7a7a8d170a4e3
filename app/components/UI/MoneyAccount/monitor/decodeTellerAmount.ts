import type { Hex } from '@nembra/primitives';
import { TransactionType } from '@nembra/transaction-controller';
import { decodeFunctionData } from 'viem';
import { tellerAbi } from '~/core/MoneyAccount';
import { AppLogger } from '~/util/logger';

/** The amount in a call of the savings vault: kUSD for a deposit, shares for a withdrawal. Both in smallest units. */
export function decodeTellerAmount(type: TransactionType | undefined, data: string | undefined): bigint | undefined {
  const isTellerCall = type === TransactionType.moneyAccountDeposit || type === TransactionType.moneyAccountWithdraw;
  if (!data || !isTellerCall) return undefined;
  try {
    const call = decodeFunctionData({ abi: tellerAbi, data: data as Hex });
    return call.functionName === 'accountant' ? undefined : call.args[1];
  } catch (error) {
    AppLogger.error(error, 'useMoneyTransactionStatus: failed to decode teller calldata');
    return undefined;
  }
}
