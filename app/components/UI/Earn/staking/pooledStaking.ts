import { undoVaultRounding } from '@nembra/asset-views';
import type { ExitRequest } from '@nembra/earn-controller';
import { type Hex, toHex, ZERO_ADDRESS } from '@nembra/primitives';
import { type AddTransactionResult, TransactionType, WalletDevice } from '@nembra/transaction-controller';
import { encodeFunctionData } from 'viem';
import { QXM_ORIGIN } from '~/constants/origins';
import { EngineHolder } from '~/core/Engine/holder';
import { addTransaction, noteTransferInformation } from '~/util/transaction-controller';
import { getVault, readVault } from './readVault';
import { vaultAbi } from './vaultCalls';

/** Unstaking everything includes a remainder below this: the shown balance has earned since it was read. */
const DUST_WEI = 10n ** 13n;

/** Amounts are decimal text in wei. Each method resolves when the transaction waits for the user's confirmation. */
export type PooledStaking = {
  createPooledStakingDeposit(amountWei: string, receiver: string, referrer?: string): Promise<AddTransactionResult>;
  createPooledStakingUnstake(amountWei: string, receiver: string): Promise<AddTransactionResult>;
  /** Claims all requests at once. They must be ready. */
  createPooledStakingClaim(receiver: string, requests: readonly ExitRequest[]): Promise<AddTransactionResult>;
};

/** The calls of one chain's staking pool, whichever network is selected. */
export function createPooledStaking(chainId: Hex): PooledStaking {
  const add = (from: string, type: TransactionType, call: { data: Hex; value?: bigint }) =>
    addTransaction(
      { from: from as Hex, to: getVault(chainId), data: call.data, value: toHex(call.value ?? 0n), chainId },
      {
        networkClientId: EngineHolder.context.NetworkController.findNetworkClientIdByChainId(chainId),
        origin: QXM_ORIGIN,
        deviceConfirmedOn: WalletDevice.QX_MOBILE,
        isInternal: true,
        type,
      },
    );
  return {
    async createPooledStakingDeposit(amountWei, receiver, referrer = ZERO_ADDRESS) {
      const args = [receiver as Hex, referrer as Hex] as const;
      const data = encodeFunctionData({ abi: vaultAbi, functionName: 'deposit', args });
      return add(receiver, TransactionType.stakingDeposit, { data, value: toAmount(amountWei) });
    },

    async createPooledStakingUnstake(amountWei, receiver) {
      const amount = toAmount(amountWei);
      const held = await readVault(chainId, { functionName: 'getShares', args: [receiver as Hex] });
      const worth = await readVault(chainId, { functionName: 'convertToAssets', args: [held] });
      if (amount > worth) throw new Error('That is more than is staked');
      const shares =
        worth - amount < DUST_WEI
          ? held
          : await readVault(chainId, { functionName: 'convertToShares', args: [amount] });
      const args = [shares, receiver as Hex] as const;
      const data = encodeFunctionData({ abi: vaultAbi, functionName: 'enterExitQueue', args });
      const added = await add(receiver, TransactionType.stakingUnstake, { data });
      // The call counts in shares, but users see ether.
      noteTransferInformation(added.transactionMeta.id, { amount: `${undoVaultRounding(amount)}` });
      return added;
    },

    async createPooledStakingClaim(receiver, requests) {
      const claims = requests.map(({ positionTicket, timestamp, exitQueueIndex }) => {
        const args = [BigInt(positionTicket), BigInt(timestamp), BigInt(exitQueueIndex)] as const;
        return encodeFunctionData({ abi: vaultAbi, functionName: 'claimExitedAssets', args });
      });
      const [claim, ...others] = claims;
      if (!claim) throw new Error('There is nothing to claim');
      const data =
        others.length > 0 ? encodeFunctionData({ abi: vaultAbi, functionName: 'multicall', args: [claims] }) : claim;
      return add(receiver, TransactionType.stakingClaim, { data });
    },
  };
}

function toAmount(amountWei: string): bigint {
  const amount = BigInt(amountWei);
  if (amount <= 0n) throw new Error('The amount is nothing');
  return amount;
}
