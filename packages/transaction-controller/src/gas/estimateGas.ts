import { type Hex, isSameHex, type Json, QuantitySchema, toHex } from '@nembra/primitives';
import * as v from 'valibot';
import { DELEGATION_PREFIX } from '../eip7702/constants';
import type { GetSimulationConfig } from '../simulation/simulateTransactions';
import { simulateTransactions } from '../simulation/simulateTransactions';
import {
  type Authorization,
  type BatchCall,
  TransactionEnvelopeType,
  type TransactionMeta,
  type TransactionParams,
} from '../types';
import { normalizeTransactionError } from '../utils/errors';
import { projectLogger } from '../utils/log';
import { getChainId, type NetworkRequest, rpcRequest } from '../utils/network';
import { INTRINSIC_GAS } from './constants';

export type EstimateGasRequest = NetworkRequest & {
  /** Estimate as if every authorization had a valid signature, even if it is missing or wrong. */
  ignoreDelegationSignatures?: boolean;
  isSimulationEnabled: boolean;
  getSimulationConfig: GetSimulationConfig;
  txParams: TransactionParams;
};

export type GasEstimateDetails = {
  estimatedGas: Hex;
  /** The gas limit of the latest block. */
  blockGasLimit: Hex;
  /** Present when the estimate failed; `estimatedGas` is then a guess. */
  simulationFails?: NonNullable<TransactionMeta['simulationFails']>;
  gasRevert?: Json;
  /** The transaction upgrades its sender and calls the new code at once. */
  isUpgradeWithData: boolean;
};

const BlockSchema = v.object({ gasLimit: QuantitySchema, number: v.nullish(QuantitySchema) });
const FALLBACK_SHARE_OF_BLOCK = 3n;

/**
 * Estimates the gas of a transaction. If it would fail, the limit is a third of a block and `simulationFails` has the
 * reason.
 */
export async function estimateGas(request: EstimateGasRequest): Promise<GasEstimateDetails> {
  const { messenger, networkClientId } = request;
  const { gasLimit: blockGasLimit, number: blockNumber } = await rpcRequest({
    messenger,
    networkClientId,
    method: 'eth_getBlockByNumber',
    params: ['latest', false],
    schema: BlockSchema,
  });
  const isUpgradeWithData = isUpgradeWithDataToSelf(request.txParams);
  try {
    return { estimatedGas: await tryOnNode(request), blockGasLimit, isUpgradeWithData };
  } catch (error) {
    const { message, rpc } = normalizeTransactionError(error);
    projectLogger('Failed to estimate gas', error);
    return {
      estimatedGas: toHex(BigInt(blockGasLimit) / FALLBACK_SHARE_OF_BLOCK),
      blockGasLimit,
      isUpgradeWithData,
      simulationFails: { reason: message, debug: { blockGasLimit, blockNumber: blockNumber ?? null } },
      ...(isRevert(error) && { gasRevert: { message, ...(rpc !== undefined && { data: rpc }) } }),
    };
  }
}

/** Whether the chain would revert the transaction now. Estimates that fail for another reason do not count. */
export function wouldRevert(request: EstimateGasRequest): Promise<boolean> {
  return tryOnNode(request).then(() => false, isRevert);
}

/** Whether the transaction would work now with its own gas limit. */
export function worksWithOwnLimit({ txParams, ...network }: EstimateGasRequest): Promise<boolean> {
  const transaction = { ...toNodeTransaction(txParams, false), gas: txParams.gas };
  return estimateGasNode({ ...network, transaction }).then(
    () => true,
    () => false,
  );
}

/** Returns the gas that the transaction needs, and throws if it would fail. */
async function tryOnNode({
  ignoreDelegationSignatures = false,
  isSimulationEnabled,
  getSimulationConfig,
  txParams,
  ...network
}: EstimateGasRequest): Promise<Hex> {
  const transaction = toNodeTransaction(txParams, ignoreDelegationSignatures);
  if (!isUpgradeWithDataToSelf(txParams)) return estimateGasNode({ ...network, transaction });
  return estimateGasUpgradeWithDataToSelf({
    ...network,
    transaction,
    chainId: getChainId(network),
    getSimulationConfig: isSimulationEnabled ? getSimulationConfig : () => undefined,
  });
}

const isUpgradeWithDataToSelf = ({ authorizationList, data, from, to }: TransactionParams): boolean =>
  Boolean(authorizationList?.length) && isSameHex(to, from) && (data?.length ?? 0) > 2;

/** The JSON-RPC error code of a reverted call. */
const REVERT_CODE = 3;

function isRevert(error: unknown): boolean {
  const { code, message } = normalizeTransactionError(error);
  return code === REVERT_CODE || message.toLowerCase().includes('revert');
}

export type NodeTransaction = Pick<
  TransactionParams,
  'from' | 'to' | 'data' | 'value' | 'type' | 'authorizationList' | 'gas'
>;

// Fees are left out: with them a node refuses to estimate a transaction that the sender cannot pay.
function toNodeTransaction(
  { from, to, data, value, type, authorizationList }: TransactionParams,
  ignoreSignatures: boolean,
): NodeTransaction {
  const transaction: NodeTransaction = { from };
  if (to) transaction.to = to;
  if (data) transaction.data = data;
  if (value) transaction.value = value;
  if (authorizationList?.length) {
    transaction.type = TransactionEnvelopeType.setCode;
    transaction.authorizationList = authorizationList.map((entry) => completeAuthorization(entry, ignoreSignatures));
  } else if (type) {
    transaction.type = type;
  }
  return transaction;
}

// Nodes ignore an authorization without a signature. This placeholder fits no account, and costs the same gas.
function completeAuthorization(authorization: Authorization, ignoreSignature: boolean): Required<Authorization> {
  const placeholder = { chainId: '0x0', nonce: '0x1', r: '0x1', s: '0x1', yParity: '0x1' } as const;
  const { address } = authorization;
  return ignoreSignature ? { ...placeholder, address } : { ...placeholder, ...authorization };
}

/**
 * A node cannot estimate calls to code that the account does not have yet, so the upgrade and the calls are estimated
 * separately.
 */
export async function estimateGasUpgradeWithDataToSelf({
  transaction,
  chainId,
  getSimulationConfig,
  ...network
}: NetworkRequest & {
  transaction: NodeTransaction;
  chainId: Hex;
  getSimulationConfig: GetSimulationConfig;
}): Promise<Hex> {
  const upgradeGas = await estimateGasNode({
    ...network,
    transaction: { ...transaction, to: transaction.from, data: '0x' },
  });
  projectLogger('Upgrade only gas', upgradeGas);

  const delegationAddress = transaction.authorizationList?.[0]?.address;
  const executeGas =
    (await simulateGas({ chainId, delegationAddress, getSimulationConfig, transaction }).catch((error) => {
      projectLogger('Error while simulating data portion of upgrade', error);
    })) ?? (await estimateDataPortion({ ...network, transaction, delegationAddress }));
  projectLogger('Execute gas', executeGas);

  const totalGas = toHex(BigInt(upgradeGas) + BigInt(executeGas) - BigInt(INTRINSIC_GAS));
  projectLogger('Total type 4 gas', totalGas);
  return totalGas;
}

async function estimateDataPortion({
  transaction: { authorizationList: _authorizations, type: _type, ...transaction },
  ...request
}: NodeEstimateRequest): Promise<Hex> {
  try {
    const gas = await estimateGasNode({ ...request, transaction });
    projectLogger('Success estimating data portion of upgrade', gas);
    return gas;
  } catch (error) {
    projectLogger('Error while estimating data portion of upgrade', error);
    throw error;
  }
}

/** The gas of one call from an account that runs the code at the delegation address. */
export async function simulateGas({
  chainId,
  delegationAddress,
  getSimulationConfig,
  transaction: { to, from, data, value },
}: {
  chainId: Hex;
  delegationAddress?: Hex;
  getSimulationConfig: GetSimulationConfig;
  transaction: Pick<TransactionParams, 'to' | 'from' | 'data' | 'value'>;
}): Promise<Hex> {
  const {
    transactions: [result],
  } = await simulateTransactions(chainId, {
    getSimulationConfig,
    transactions: [{ to, from, data, value }],
    overrides: { [from]: delegationAddress ? { code: toDelegationCode(delegationAddress) } : {} },
  });
  if (!result?.gasLimit || result.error) throw new Error('No simulated gas returned');
  return result.gasLimit;
}

type NodeEstimateRequest = NetworkRequest & { transaction: NodeTransaction; delegationAddress?: Hex };

export function estimateGasNode({ transaction, delegationAddress, ...network }: NodeEstimateRequest): Promise<Hex> {
  const override = delegationAddress && { [transaction.from]: { code: toDelegationCode(delegationAddress) } };
  const params = override ? [transaction, 'latest', override] : [transaction];
  return rpcRequest({ ...network, method: 'eth_estimateGas', params, schema: QuantitySchema });
}

function toDelegationCode(delegationAddress: Hex): Hex {
  return `${DELEGATION_PREFIX}${delegationAddress.slice(2)}`;
}

export type SimulatedBatchGas = {
  totalGasLimit: Hex;
  gasLimits: Hex[];
  /** Why the call would be reverted. Its limit then covers only the gas used until that moment. */
  failure?: string;
};

/** The gas of calls that run in order, each on the state that the earlier ones leave. */
export async function simulateGasBatch({
  chainId,
  from,
  getSimulationConfig,
  transactions,
}: {
  chainId: Hex;
  from: Hex;
  getSimulationConfig: GetSimulationConfig;
  transactions: Pick<BatchCall, 'params'>[];
}): Promise<SimulatedBatchGas> {
  try {
    const { transactions: results } = await simulateTransactions(chainId, {
      getSimulationConfig,
      transactions: transactions.map(({ params: { to, data, value } }) => ({ to, data, value, from })),
    });
    if (results.length !== transactions.length) {
      throw new Error('Simulation response does not match transaction count');
    }
    const gasLimits = results.map(({ gasLimit }) => {
      if (!gasLimit) throw new Error('No simulated gas returned for one of the transactions');
      return gasLimit;
    });
    const totalGasLimit = toHex(gasLimits.reduce((sum, gasLimit) => sum + BigInt(gasLimit), 0n));
    return { gasLimits, totalGasLimit, failure: results.find(({ error }) => error)?.error };
  } catch (error) {
    projectLogger('Error while simulating gas batch', error);
    throw new Error('Cannot estimate transaction batch total gas as simulation failed');
  }
}
