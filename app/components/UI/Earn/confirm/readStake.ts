import { type Hex, isSameHex } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { decodeFunctionData } from 'viem';
import { stakingVaults } from '~/constants/earn';
import type { ClaimedExit } from '../staking/readVault';
import { vaultAbi } from '../staking/vaultCalls';

/** What a call to the staking pool does. Undefined for any other call, whatever transaction type it claims. */
export type ReadStake =
  | { action: 'stake'; amountWei: bigint }
  | { action: 'unstake'; shares: bigint }
  | { action: 'claim'; exits: readonly ClaimedExit[] };

export function readStake({ chainId, txParams }: TransactionMeta): ReadStake | undefined {
  if (!txParams.data || !isSameHex(stakingVaults[chainId], txParams.to)) return undefined;
  try {
    return readCall(txParams.data, { from: txParams.from, amountWei: BigInt(txParams.value ?? 0) });
  } catch {
    return undefined;
  }
}

function readCall(data: Hex, { from, amountWei }: { from: Hex; amountWei: bigint }): ReadStake | undefined {
  const { functionName, args } = decodeFunctionData({ abi: vaultAbi, data });
  // A deposit for another account would give the ether away.
  if (functionName === 'deposit') return isSameHex(args[0], from) ? { action: 'stake', amountWei } : undefined;
  if (functionName === 'enterExitQueue') {
    return isSameHex(args[1], from) ? { action: 'unstake', shares: args[0] } : undefined;
  }
  if (functionName === 'claimExitedAssets') {
    const [positionTicket, timestamp, exitQueueIndex] = args;
    return { action: 'claim', exits: [{ positionTicket, timestamp, exitQueueIndex }] };
  }
  if (functionName !== 'multicall') return undefined;
  const exits = args[0].flatMap((call) => {
    const claim = readCall(call, { from, amountWei: 0n });
    return claim?.action === 'claim' ? claim.exits : [];
  });
  // A batch of claims that contains any other call must not be shown as a claim.
  return exits.length > 0 && exits.length === args[0].length ? { action: 'claim', exits } : undefined;
}
