import type { VaultConfig } from '@nembra/money-account-controller';
import { type Hex, isHex } from '@nembra/primitives';
import { type Abi, type ContractFunctionName, decodeFunctionResult, encodeFunctionData, erc20Abi } from 'viem';
import { KUSD_TOKEN_ADDRESS_BY_CHAIN } from '~/constants/kusd';
import type { getProviderByChainId } from '~/util/networks';
import { accountantAbi, lensAbi } from './vaultAbi';

export type VaultProvider = NonNullable<ReturnType<typeof getProviderByChainId>>;

type Question = { abi: Abi; to: Hex; functionName: ContractFunctionName; args?: readonly unknown[] };

async function ask(provider: VaultProvider, { to, ...question }: Question): Promise<unknown> {
  const data = encodeFunctionData(question);
  const answer = await provider.request<unknown>({ method: 'eth_call', params: [{ to, data }, 'latest'] });
  if (!isHex(answer) || answer === '0x') throw new Error('The savings vault did not answer');
  return decodeFunctionResult({ ...question, data: answer });
}

/** Returns the number of shares that a deposit would buy. */
export const getExpectedDepositShares = (
  { accountantAddress, boringVault, lensAddress }: VaultConfig,
  { amount, kusd, provider }: { amount: bigint; kusd: Hex; provider: VaultProvider },
) =>
  ask(provider, {
    abi: lensAbi,
    to: lensAddress,
    functionName: 'previewDeposit',
    args: [kusd, amount, boringVault, accountantAddress],
  }) as Promise<bigint>;

/** Returns the value of a whole share, in kUSD's smallest unit. */
export const getVaultRate = ({ accountantAddress }: VaultConfig, provider: VaultProvider) =>
  ask(provider, { abi: accountantAbi, to: accountantAddress, functionName: 'getRate' }) as Promise<bigint>;

export const getShares = ({ boringVault }: VaultConfig, owner: Hex, provider: VaultProvider) =>
  ask(provider, { abi: erc20Abi as Abi, to: boringVault, functionName: 'balanceOf', args: [owner] }) as Promise<bigint>;

/**
 * Returns the address of kUSD that the vault uses. If neither the flag nor the chain has one, the build's own address
 * is used.
 */
export async function getMoneyAccountDepositAssetAddress(
  { accountantAddress, underlyingToken }: VaultConfig,
  chainId: Hex,
  provider: VaultProvider,
): Promise<Hex> {
  if (underlyingToken) return underlyingToken;
  const base = ask(provider, { abi: accountantAbi, to: accountantAddress, functionName: 'base' }) as Promise<Hex>;
  const kusd = await base.catch(() => KUSD_TOKEN_ADDRESS_BY_CHAIN[chainId.toLowerCase() as Hex]);
  if (!kusd) throw new Error(`There is no kUSD on chain ${chainId}`);
  return kusd;
}
