import { type Hex, isHex } from '@nembra/primitives';
import { decodeFunctionResult, encodeFunctionData } from 'viem';
import { stakingVaults } from '~/constants/earn';
import { EngineHolder } from '~/core/Engine/holder';
import { vaultAbi } from './vaultCalls';

type Question =
  | { functionName: 'getShares'; args: [owner: Hex] }
  | { functionName: 'convertToAssets' | 'convertToShares'; args: [amount: bigint] };

/** Reads a number from a chain's staking pool, over the wallet's own node. */
export async function readVault(chainId: Hex, question: Question): Promise<bigint> {
  const data = await callVault(chainId, encodeFunctionData({ abi: vaultAbi, ...question }));
  return decodeFunctionResult({ abi: vaultAbi, functionName: question.functionName, data });
}

/** An exit, as a claim identifies it. */
export type ClaimedExit = { positionTicket: bigint; timestamp: bigint; exitQueueIndex: bigint };

/** What the pool pays an account for its exits, in wei. */
export async function readExitedAssets(chainId: Hex, owner: Hex, exits: readonly ClaimedExit[]): Promise<bigint> {
  const amounts = await Promise.all(
    exits.map(async ({ positionTicket, timestamp, exitQueueIndex }) => {
      const args = [owner, positionTicket, timestamp, exitQueueIndex] as const;
      const request = { abi: vaultAbi, functionName: 'calculateExitedAssets', args } as const;
      const data = await callVault(chainId, encodeFunctionData(request));
      return decodeFunctionResult({ ...request, data })[2];
    }),
  );
  return amounts.reduce((sum, amount) => sum + amount, 0n);
}

async function callVault(chainId: Hex, data: Hex): Promise<Hex> {
  const { NetworkController } = EngineHolder.context;
  const clientId = NetworkController.findNetworkClientIdByChainId(chainId);
  const { blockTracker, provider } = NetworkController.getNetworkClientById(clientId);
  // Otherwise the client may answer from a block that is many seconds old.
  await blockTracker.checkForLatestBlock();
  const call = { to: getVault(chainId), data };
  const answer = await provider.request<unknown>({ method: 'eth_call', params: [call, 'latest'] });
  if (!isHex(answer) || answer === '0x') throw new Error('The staking pool did not answer');
  return answer;
}

export function getVault(chainId: Hex): Hex {
  const vault = stakingVaults[chainId];
  if (!vault) throw new Error(`There is no staking pool on chain ${chainId}`);
  return vault;
}
