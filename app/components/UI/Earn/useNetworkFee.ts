import { GWEI_DECIMALS, type Hex, toTokenMinimalUnit } from '@nembra/primitives';
import type { TransactionParams } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';
import { useMemo } from 'react';
import { EngineHolder } from '~/core/Engine/holder';
import { useAsyncResult } from '~/hooks/useAsyncResult';
import { useUsualFees } from '~/screens/Send';
import { findNetworkClientId } from '~/util/networks';

/** Used for a call whose gas cannot be estimated in advance. */
const USUAL_GAS = 250_000n;

/**
 * Maximum fee of a call at current gas prices, in wei; without a call, that of a typical one. Undefined until the
 * network has answered.
 */
export function useNetworkFee(chainId: string, call?: TransactionParams): bigint | undefined {
  const networkClientId = useMemo(() => findNetworkClientId(chainId), [chainId]);
  const { priceGwei } = useUsualFees(chainId as Hex, networkClientId);
  const { value: gas } = useAsyncResult(async () => {
    if (!networkClientId) return undefined;
    if (!call) return USUAL_GAS;
    const estimate = await EngineHolder.context.TransactionController.estimateGas(call, networkClientId);
    return estimate.simulationFails ? USUAL_GAS : BigInt(estimate.gas);
  }, [networkClientId, call?.from, call?.to, call?.data]);
  if (gas === undefined || priceGwei === undefined) return undefined;
  return gas * toTokenMinimalUnit(new BigNumber(priceGwei).toFixed(GWEI_DECIMALS), GWEI_DECIMALS);
}
