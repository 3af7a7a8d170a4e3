import { BUILT_IN_NETWORKS, BuiltInNetworkName } from '@nembra/network-controller';
import { fromTokenMinimalUnit, type Hex, isHex, MAX_UINT256, toHex } from '@nembra/primitives';
import { decodeFunctionResult, encodeFunctionData, erc20Abi, parseAbi } from 'viem';
import { lendingPools } from '~/constants/earn';
import { nodeUrl } from '~/platform/build-settings';
import { jsonRpcRequest } from '~/util/jsonRpcRequest';

/** Pool contracts by hex chain id. */
export const CHAIN_ID_TO_AAVE_V3_POOL_CONTRACT_ADDRESS: Readonly<Record<string, Hex>> = Object.fromEntries(
  lendingPools.filter(({ protocol }) => protocol === 'aave').map(({ chainId, pool }) => [toHex(chainId), pool]),
);

/** Amounts in dollars with eight decimals; the threshold in hundredths of a percent. */
export type AaveUserAccountData = {
  raw: { totalCollateralBase: bigint; totalDebtBase: bigint; currentLiquidationThreshold: bigint };
  formatted: { healthFactor: string };
};

/** The health factor of an account without debt. */
export const INFINITE = 'INFINITE';
export const HEALTH_FACTOR_DECIMALS = 18;

/** Methods of the pool, its registry and its price oracle. */
const POOL_ABI = parseAbi([
  'function ADDRESSES_PROVIDER() view returns (address)',
  'function getPriceOracle() view returns (address)',
  'function getAssetPrice(address asset) view returns (uint256)',
  'function getReserveData(address asset) view returns (uint256 configuration, uint128, uint128, uint128, uint128, uint128, uint40, uint16 id)',
  'function getUserConfiguration(address user) view returns (uint256)',
  'function getUserEMode(address user) view returns (uint256)',
  'function getUserAccountData(address user) view returns (uint256 totalCollateralBase, uint256 totalDebtBase, uint256 availableBorrowsBase, uint256 currentLiquidationThreshold, uint256 ltv, uint256 healthFactor)',
]);

const PRICE_DECIMALS = 8;

/** The pool's own price of one token in dollars. It alone decides about liquidation. */
export async function getAavePrice(token: string, chainId: string): Promise<number> {
  const registry = await readAddress(chainId, getPool(chainId), 'ADDRESSES_PROVIDER');
  const oracle = await readAddress(chainId, registry, 'getPriceOracle');
  const request = { abi: POOL_ABI, functionName: 'getAssetPrice', args: [token as Hex] } as const;
  const data = await callContract(chainId, oracle, encodeFunctionData(request));
  return Number(fromTokenMinimalUnit(decodeFunctionResult({ ...request, data }), PRICE_DECIMALS));
}

async function readAddress(
  chainId: string,
  contract: Hex,
  functionName: 'ADDRESSES_PROVIDER' | 'getPriceOracle',
): Promise<Hex> {
  const data = await callContract(chainId, contract, encodeFunctionData({ abi: POOL_ABI, functionName }));
  return decodeFunctionResult({ abi: POOL_ABI, functionName, data });
}

/** An account's collateral and debt in the pool of a chain. Throws when the pool cannot be read. */
export async function getAaveUserAccountData(account: string, chainId: string): Promise<AaveUserAccountData> {
  const request = { abi: POOL_ABI, functionName: 'getUserAccountData', args: [account as Hex] } as const;
  const data = await callContract(chainId, getPool(chainId), encodeFunctionData(request));
  const [totalCollateralBase, totalDebtBase, , currentLiquidationThreshold, , healthFactor] = decodeFunctionResult({
    ...request,
    data,
  });
  return {
    raw: { totalCollateralBase, totalDebtBase, currentLiquidationThreshold },
    formatted: { healthFactor: healthFactor === MAX_UINT256 ? INFINITE : formatHealthFactor(healthFactor) },
  };
}

/**
 * How much of a lent token's worth covers the account's loans, in hundredths of a percent; 0 when the token is not used
 * as collateral. The account's threshold is the average over its tokens.
 */
export async function getAaveLiquidationThreshold(
  { account, token, averageThreshold }: { account: string; token: string; averageThreshold: bigint },
  chainId: string,
): Promise<bigint> {
  const ask = async (request: { functionName: 'getUserConfiguration' | 'getUserEMode'; args: readonly [Hex] }) => {
    const data = await callContract(chainId, getPool(chainId), encodeFunctionData({ abi: POOL_ABI, ...request }));
    return decodeFunctionResult({ abi: POOL_ABI, functionName: request.functionName, data });
  };
  const args = [account as Hex] as const;
  const request = { abi: POOL_ABI, functionName: 'getReserveData', args: [token as Hex] } as const;
  const [reserve, uses, mode] = await Promise.all([
    callContract(chainId, getPool(chainId), encodeFunctionData(request)),
    ask({ functionName: 'getUserConfiguration', args }),
    ask({ functionName: 'getUserEMode', args }),
  ]);
  const [configuration, , , , , , , id] = decodeFunctionResult({ ...request, data: reserve });
  // The pool stores two bits for each token: whether it is borrowed, and whether it is collateral.
  if (((uses >> BigInt(2 * id + 1)) & 1n) === 0n) return 0n;
  const threshold = (configuration >> 16n) & 0xffffn;
  // An efficiency mode for similar tokens has its own, higher threshold.
  return mode !== 0n && threshold < averageThreshold ? averageThreshold : threshold;
}

/**
 * The pool's allowance for an owner's token, in smallest units; undefined on a chain without a pool. Throws when it
 * cannot be read: if a failed read counted as zero, an old allowance would not be reset, and some tokens then refuse a
 * new one.
 */
export async function getErc20SpendingLimit(
  owner: string,
  token: string,
  chainId: string,
): Promise<string | undefined> {
  const spender = CHAIN_ID_TO_AAVE_V3_POOL_CONTRACT_ADDRESS[chainId];
  if (!spender) return undefined;
  const request = { abi: erc20Abi, functionName: 'allowance', args: [owner as Hex, spender] } as const;
  const data = await callContract(chainId, token, encodeFunctionData(request));
  return String(decodeFunctionResult({ ...request, data }));
}

/** "2.0" */
export function formatHealthFactor(healthFactor: bigint): string {
  const text = fromTokenMinimalUnit(healthFactor, HEALTH_FACTOR_DECIMALS);
  return text.includes('.') ? text : `${text}.0`;
}

function getPool(chainId: string): Hex {
  const pool = CHAIN_ID_TO_AAVE_V3_POOL_CONTRACT_ADDRESS[chainId];
  if (!pool) throw new Error(`There is no lending pool on chain ${chainId}`);
  return pool;
}

async function callContract(chainId: string, to: string, data: Hex): Promise<Hex> {
  const network = Object.values(BuiltInNetworkName).find((name) => BUILT_IN_NETWORKS[name].chainId === chainId);
  if (!network) throw new Error(`There is no node for chain ${chainId}`);
  const result = await jsonRpcRequest(nodeUrl(network), 'eth_call', [{ to, data }, 'latest']);
  // An empty answer is not zero.
  if (!isHex(result) || result === '0x') throw new Error('The contract did not answer');
  return result;
}
