import { type Hex, isHex } from '@nembra/primitives';
import { decodeFunctionResult, encodeFunctionData } from 'viem';
import { stakingVaults } from '~/constants/earn';
import { EngineHolder } from '~/core/Engine/holder';
import { vaultAbi } from './vaultCalls';

type Question =
  | { functionName: 'getShares'; args: [owner: Hex] }
  | { functionName: 'convertToAssets' | 'convertToShares'; args: [amount: bigint] };

/** Asks the pool of a chain for a number, over the wallet's own node. */
export async function readVault(chainId: Hex, question: Question): Promise<bigint> {
  const { NetworkController } = EngineHolder.context;
  const clientId = NetworkController.findNetworkClientIdByChainId(chainId);
  const { blockTracker, provider } = NetworkController.getNetworkClientById(clientId);
  // Otherwise the client may answer as of a block that is many seconds old.
  await blockTracker.checkForLatestBlock();
  const call = { to: getVault(chainId), data: encodeFunctionData({ abi: vaultAbi, ...question }) };
  const data = await provider.request<unknown>({ method: 'eth_call', params: [call, 'latest'] });
  if (!isHex(data) || data === '0x') throw new Error('The staking pool did not answer');
  return decodeFunctionResult({ abi: vaultAbi, functionName: question.functionName, data });
}

export function getVault(chainId: Hex): Hex {
  const vault = stakingVaults[chainId];
  if (!vault) throw new Error(`There is no staking pool on chain ${chainId}`);
  return vault;
}
