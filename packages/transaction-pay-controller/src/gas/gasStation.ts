import { type Hex, isSameHex, toHex } from '@nembra/primitives';
import { getFeatureFlags, isEIP7702Chain } from '../flags';
import type { TransactionPayControllerMessenger, TransactionPayQuoteRequest } from '../types';
import { accountSupports7702 } from '../utils/accounts';
import { isNativeToken } from '../utils/tokens';

type Payer = Pick<TransactionPayQuoteRequest, 'from' | 'sourceChainId' | 'sourceTokenAddress'>;

/** The gas that each further call of a batch adds. */
const GAS_OF_ITEM = 25_000;

/** Whether a relay may take its fee in the spent token. */
export function canUseGasStation(
  { from, sourceChainId, sourceTokenAddress }: Payer,
  messenger: TransactionPayControllerMessenger,
) {
  const { relayDisabledGasStationChains } = getFeatureFlags(messenger);
  return (
    !isNativeToken(sourceChainId, sourceTokenAddress) &&
    accountSupports7702(messenger, from) &&
    isEIP7702Chain(messenger, sourceChainId) &&
    !relayDisabledGasStationChains.some((chainId) => isSameHex(chainId, sourceChainId))
  );
}

/**
 * What a relay charges for the gas of a quote's calls, in the spent token. Undefined if it does not accept that token.
 */
export async function getGasStationCostInSourceTokenRaw({
  firstStepData: { data, to, value },
  messenger,
  request,
  totalGasEstimate,
  totalItemCount,
}: {
  firstStepData: { to: Hex; data: Hex; value?: string };
  messenger: TransactionPayControllerMessenger;
  request: Payer;
  totalGasEstimate: number;
  totalItemCount: number;
}): Promise<{ raw: string } | undefined> {
  if (!canUseGasStation(request, messenger)) return undefined;
  const { from, sourceChainId: chainId, sourceTokenAddress } = request;
  const call = { chainId, data, from, to, value: toHex(value ?? '0') };
  const tokens = await messenger.call('TransactionController:getGasFeeTokens', call);
  const token = tokens.find(({ tokenAddress }) => isSameHex(tokenAddress, sourceTokenAddress));
  if (!token) return undefined;
  // The quoted price covers the first call only.
  const priced = BigInt(token.gas) || 1n;
  const needed = BigInt(Math.ceil(totalGasEstimate + Math.max(0, totalItemCount - 1) * GAS_OF_ITEM));
  const amount = BigInt(token.amount);
  return { raw: (needed > priced ? (amount * needed + priced - 1n) / priced : amount).toString() };
}
