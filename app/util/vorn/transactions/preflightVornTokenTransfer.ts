/*
 * Finds out whether a token payment is affordable, by reads and a gas estimate at the node. The
 * balances are read first, because the estimate of a transfer beyond the token balance would
 * itself fail and hide the plain reason. Gas, gas price and layer 1 fee are then read together,
 * and their cost is held against the native balance.
 */
import type { Provider } from '@nembra/network-controller';
import type { Hex } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { buildVornTokenTransferTransaction, type VornTransactionParams } from './buildTransactions';
import { normalizeVornPaymentError, VornPaymentError } from './errors';
import { readTokenBalance, requireQuantity } from './readChain';

export type VornTransferRequest = {
  token: string;
  owner: string;
  recipient: string;
  amountRaw: bigint;
  chainId: Hex;
  provider: Provider;
};

export type VornPreflight = {
  estimatedGasRaw: bigint;
  gasPriceRaw: bigint;
  nativeBalanceRaw: bigint;
  tokenBalanceRaw: bigint;
};

/**
 * Checks that the owner can pay the amount and its fee, without sending anything. Rejects with a `VornPaymentError` if
 * not.
 */
export async function preflightVornTokenTransfer(request: VornTransferRequest): Promise<VornPreflight> {
  const { token, owner, recipient, amountRaw, chainId, provider } = request;
  const transfer = buildVornTokenTransferTransaction(token, owner, recipient, amountRaw, chainId);
  const { from, to, data, value } = transfer;
  const ask = async (method: string, params: unknown[], name: string) =>
    requireQuantity(await provider.request({ method, params }), name);

  const [tokenBalanceRaw, nativeBalanceRaw] = await readOrExplain(
    [readTokenBalance(provider, to, from), ask('eth_getBalance', [from, 'latest'], 'native balance')],
    'Unable to check payment balances',
  );
  // A balance equal to the amount is enough, as the fee is paid in the native currency and not in
  // the token.
  if (tokenBalanceRaw < amountRaw) throw new VornPaymentError('INSUFFICIENT_TOKEN_BALANCE');
  if (nativeBalanceRaw === 0n) throw new VornPaymentError('INSUFFICIENT_GAS_BALANCE');

  const [estimatedGasRaw, gasPriceRaw, layer1FeeRaw] = await readOrExplain(
    [
      ask('eth_estimateGas', [{ data, from, to, value }], 'gas estimate'),
      ask('eth_gasPrice', [], 'gas price'),
      readLayer1Fee(transfer),
    ],
    'Unable to estimate the payment network fee',
  );
  // With 50000 gas at a price of 3 and a layer 1 fee of 200, the owner needs 150200: that balance
  // passes, and 150199 is refused.
  if (nativeBalanceRaw < estimatedGasRaw * gasPriceRaw + layer1FeeRaw) {
    throw new VornPaymentError('INSUFFICIENT_GAS_BALANCE');
  }
  return { estimatedGasRaw, gasPriceRaw, nativeBalanceRaw, tokenBalanceRaw };
}

async function readOrExplain<Reads extends Promise<bigint>[]>(reads: [...Reads], message: string) {
  try {
    // The reads run at the same time, and the first one to fail decides the error for the whole
    // group.
    return (await Promise.all(reads)) as { [Index in keyof Reads]: bigint };
  } catch (error) {
    const known = normalizeVornPaymentError(error);
    // A recognised cause keeps its code, such as a lack of gas that the node reports during the
    // estimate. Anything else, including an unreadable answer, becomes RPC_UNAVAILABLE with the
    // message of the group.
    throw known instanceof VornPaymentError ? known : new VornPaymentError('RPC_UNAVAILABLE', message);
  }
}

// The VORN chain also charges a layer 1 data fee. If it cannot be read, the node checks the balance when the payment is
// sent.
async function readLayer1Fee(transactionParams: VornTransactionParams): Promise<bigint> {
  try {
    const { chainId } = transactionParams;
    const fee = await EngineHolder.context.TransactionController.getLayer1GasFee({ transactionParams, chainId });
    // A missing fee counts as zero, so the check above then covers the gas cost alone.
    return fee ? requireQuantity(fee, 'layer-1 fee') : 0n;
  } catch {
    return 0n;
  }
}
