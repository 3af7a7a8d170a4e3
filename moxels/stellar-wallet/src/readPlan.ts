/*
 * Decodes a transaction that a service has built and sums up what it does to the account, as
 * sends, receives and details to show before signing. Decoding stops at the first operation that
 * cannot be read, so the lists then cover only those before it, and `unread` carries a warning.
 */
import type { ChainAccount, Movement, Plan } from '@nembra/chain-moxel';
import { toAsset } from './assets';
import { say } from './texts';
import { readTransaction, toUse } from './transactions';

/** The effect on the account of a transaction that a service has built. */
export function readPlan(text: string, account: ChainAccount): Plan {
  const { source, fee, sequence, validUntil, memo, operations, unread } = readTransaction(text);
  if (source !== account.address) throw new Error('This account is not asked to sign');
  const sends: Movement[] = [];
  const receives: Movement[] = [];
  const details: { label: string; value: string }[] = [];
  for (const operation of operations) {
    switch (operation.type) {
      case 'createAccount':
        sends.push({ asset: toAsset(undefined), amount: operation.amount, address: operation.to });
        break;
      case 'payment':
        sends.push({ asset: toAsset(operation.token), amount: operation.amount, address: operation.to });
        break;
      case 'swap': {
        const { sent, received, to } = operation;
        const isForSelf = to === account.address;
        // For a swap with an exact input, the received amount is the least that may arrive; for an
        // exact output, the sent amount is the most that may leave.
        sends.push({ asset: toAsset(sent.token), amount: sent.amount, ...(!isForSelf && { address: to }) });
        if (isForSelf) receives.push({ asset: toAsset(received.token), amount: received.amount });
        break;
      }
      case 'changeTrust': {
        // Trust moves no money, so it becomes a detail. The issuer is shown because different
        // issuers can use the same code.
        const { symbol } = toAsset(operation.token);
        const label = say(operation.limit > 0n ? 'openTrust' : 'closeTrust');
        details.push({ label, value: `${symbol} (${operation.token?.issuer ?? ''})` });
      }
    }
  }
  return {
    unsigned: text,
    sends,
    receives,
    fee,
    details,
    uses: [toUse(sequence)],
    validUntil,
    ...(memo && { memo }),
    unread: [
      ...(operations.some((operation) => operation.source !== source) ? [say('otherAccount')] : []),
      ...(unread ? [say(unread.takesOver ? 'takesOver' : 'unknownPart')] : []),
    ],
  };
}
