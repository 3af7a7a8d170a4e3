import type { ExitRequest } from '@nembra/earn-controller';
import { isSameHex } from '@nembra/primitives';
import { type TransactionMeta, TransactionStatus } from '@nembra/transaction-controller';
import { readStake } from '../confirm/readStake';

const { approved, confirmed, signed, submitted } = TransactionStatus;
const TAKING: readonly TransactionStatus[] = [approved, signed, submitted, confirmed];

/**
 * Leaves out exits that a pending claim already takes. The service lists them until it has indexed the claim, and a
 * second claim would fail and still cost its fee.
 */
export function omitClaimed(
  requests: readonly ExitRequest[],
  transactions: readonly TransactionMeta[],
  chainId: string,
): ExitRequest[] {
  const claims = transactions
    .filter((one) => isSameHex(one.chainId, chainId) && TAKING.includes(one.status))
    .map(readStake)
    .filter((stake) => stake?.action === 'claim');
  const taken = new Set(claims.flatMap(({ exits }) => exits.map(({ positionTicket }) => positionTicket)));
  return requests.filter(({ positionTicket }) => !taken.has(BigInt(positionTicket)));
}
