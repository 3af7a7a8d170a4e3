import { CHAIN_IDS, type Hex, KNOWN_NETWORKS, toHex } from '@nembra/primitives';
import { decodeFunctionResult, encodeFunctionData, serializeTransaction } from 'viem';
import type { TransactionControllerMessenger } from '../messenger';
import type { TransactionMeta } from '../types';
import { projectLogger } from '../utils/log';
import { getCode, HexSchema, rpcRequest } from '../utils/network';
import { toTypedTransaction } from '../utils/typedTransaction';
import { ORACLE_ABI } from './oracleAbi';

export type Layer1GasFeeFlowRequest = {
  messenger: TransactionControllerMessenger;
  transactionMeta: TransactionMeta;
};

/** Calculates what a layer-2 network charges for publishing a transaction on layer 1. */
export type Layer1GasFeeFlow = {
  matchesTransaction(request: Layer1GasFeeFlowRequest): Promise<boolean>;
  getLayer1Fee(request: Layer1GasFeeFlowRequest): Promise<Hex>;
};

const DEFAULT_ORACLE_ADDRESS = '0x420000000000000000000000000000000000000F';
const SCROLL_ORACLE_ADDRESS = '0x5300000000000000000000000000000000000002';

// The placeholder is as long as a real signature and has no zero bytes: the fee is per byte, and zeros are cheaper.
const PLACEHOLDER_SIGNATURE = { r: `0x${'ff'.repeat(32)}`, s: `0x${'7f'.repeat(32)}`, v: 28n, yParity: 1 } as const;

/** Reads the fee from a contract of the layer-2 network. */
export abstract class OracleLayer1GasFeeFlow implements Layer1GasFeeFlow {
  abstract matchesTransaction(request: Layer1GasFeeFlowRequest): Promise<boolean>;

  async getLayer1Fee(request: Layer1GasFeeFlowRequest): Promise<Hex> {
    const { transactionMeta } = request;
    const { chainId, txParams } = transactionMeta;
    const serialized = serializeTransaction(
      toTypedTransaction(txParams, chainId),
      this.shouldSignTransaction() ? PLACEHOLDER_SIGNATURE : undefined,
    );
    const fee = await this.callOracle(
      request,
      encodeFunctionData({ abi: ORACLE_ABI, functionName: 'getL1Fee', args: [serialized] }),
    );
    const adjustedFee = await this.transformOracleFee(decodeAmount(fee, 'getL1Fee'), request);
    return toHex(adjustedFee + (await this.#getOperatorFee(request)));
  }

  protected getOracleAddressForChain(_chainId: Hex): Hex {
    return DEFAULT_ORACLE_ADDRESS;
  }

  protected shouldSignTransaction(): boolean {
    return false;
  }

  /** The gas for which the network's operator charges extra; undefined on networks without such a fee. */
  protected getOperatorFeeGas(_transactionMeta: TransactionMeta): Hex | undefined {
    return undefined;
  }

  protected async transformOracleFee(oracleFee: bigint, _request: Layer1GasFeeFlowRequest): Promise<bigint> {
    return oracleFee;
  }

  protected callOracle({ messenger, transactionMeta }: Layer1GasFeeFlowRequest, data: Hex): Promise<Hex> {
    const { chainId, networkClientId } = transactionMeta;
    return rpcRequest({
      messenger,
      networkClientId,
      method: 'eth_call',
      params: [{ to: this.getOracleAddressForChain(chainId), data }, 'latest'],
      schema: HexSchema,
    });
  }

  async #getOperatorFee(request: Layer1GasFeeFlowRequest): Promise<bigint> {
    const gas = this.getOperatorFeeGas(request.transactionMeta);
    if (!gas) return 0n;
    try {
      const data = encodeFunctionData({ abi: ORACLE_ABI, functionName: 'getOperatorFee', args: [BigInt(gas)] });
      return decodeAmount(await this.callOracle(request, data), 'getOperatorFee');
    } catch (error) {
      // Older oracles do not have this method.
      projectLogger('No operator fee', error);
      return 0n;
    }
  }
}

const OPTIMISM_CHAIN_IDS: readonly Hex[] = [
  CHAIN_IDS.BASE,
  CHAIN_IDS.BASE_SEPOLIA,
  CHAIN_IDS.OPTIMISM,
  CHAIN_IDS.OPTIMISM_SEPOLIA,
];

/** The nodes of these networks refuse to send the whole balance unless this fee is left over. */
export class OptimismLayer1GasFeeFlow extends OracleLayer1GasFeeFlow {
  readonly #hasOracle = new Map<Hex, Promise<boolean>>();

  async matchesTransaction({ messenger, transactionMeta }: Layer1GasFeeFlowRequest): Promise<boolean> {
    const { chainId, networkClientId } = transactionMeta;
    if (OPTIMISM_CHAIN_IDS.includes(chainId)) return true;
    if (KNOWN_NETWORKS.some((network) => network.chainId === chainId && network.builtIn)) return false;
    // Many networks that users add are built like Optimism, with the oracle at the same address.
    const ask = async () => (await getCode({ messenger, networkClientId, address: DEFAULT_ORACLE_ADDRESS })) !== '0x';
    const answer = this.#hasOracle.get(chainId) ?? ask();
    this.#hasOracle.set(chainId, answer);
    answer.catch(() => this.#hasOracle.delete(chainId));
    return answer;
  }
}

export class MantleLayer1GasFeeFlow extends OracleLayer1GasFeeFlow {
  async matchesTransaction({ transactionMeta: { chainId } }: Layer1GasFeeFlowRequest): Promise<boolean> {
    return chainId === CHAIN_IDS.MANTLE || chainId === CHAIN_IDS.MANTLE_SEPOLIA;
  }

  protected override getOperatorFeeGas({ gasUsed, txParams }: TransactionMeta): Hex | undefined {
    return gasUsed ?? txParams.gas ?? txParams.gasLimit;
  }

  /** The oracle returns the fee in layer 1's coin; the ratio converts it to the network's own coin. */
  protected override async transformOracleFee(oracleFee: bigint, request: Layer1GasFeeFlowRequest): Promise<bigint> {
    const data = encodeFunctionData({ abi: ORACLE_ABI, functionName: 'tokenRatio' });
    const answer = await this.callOracle(request, data);
    if (answer === '0x') throw new Error('No value returned from token ratio contract');
    return oracleFee * BigInt(answer);
  }
}

export class ScrollLayer1GasFeeFlow extends OracleLayer1GasFeeFlow {
  async matchesTransaction({ transactionMeta: { chainId } }: Layer1GasFeeFlowRequest): Promise<boolean> {
    return chainId === CHAIN_IDS.SCROLL || chainId === CHAIN_IDS.SCROLL_SEPOLIA;
  }

  protected override getOracleAddressForChain(): Hex {
    return SCROLL_ORACLE_ADDRESS;
  }

  protected override shouldSignTransaction(): boolean {
    return true;
  }
}

type LayerFeeRequest = Layer1GasFeeFlowRequest & { layer1GasFeeFlows: Layer1GasFeeFlow[] };

/** The fee for layer 1, or nothing on a network without one. */
export async function getTransactionLayer1GasFee({
  layer1GasFeeFlows,
  ...request
}: LayerFeeRequest): Promise<Hex | undefined> {
  for (const flow of layer1GasFeeFlows) {
    if (await flow.matchesTransaction(request)) return flow.getLayer1Fee(request);
  }
  return undefined;
}

/** Stores the fee on the given record. It is only shown, so a failure does not stop the payment. */
export async function updateTransactionLayer1GasFee(request: LayerFeeRequest): Promise<void> {
  const { transactionMeta } = request;
  delete transactionMeta.layer1GasFee;
  try {
    const layer1GasFee = await getTransactionLayer1GasFee(request);
    if (layer1GasFee) transactionMeta.layer1GasFee = layer1GasFee;
  } catch (error) {
    projectLogger('Failed to get the layer-1 gas fee', error);
  }
}

function decodeAmount(answer: Hex, functionName: 'getL1Fee' | 'getOperatorFee'): bigint {
  return decodeFunctionResult({ abi: ORACLE_ABI, functionName, data: answer });
}
