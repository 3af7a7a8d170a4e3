import { GWEI_DECIMALS, type Hex, toTokenMinimalUnit } from '@nembra/primitives';
import type { TransactionParams } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';
import { useMemo } from 'react';
import { EngineHolder } from '~/core/Engine/holder';
import { useAsyncResult } from '~/hooks/useAsyncResult';
import { useUsualFees } from '~/screens/Send';
import { findNetworkClientId } from '~/util/networks';

/** For a call that cannot be tried beforehand. */
const USUAL_GAS = 250_000n;

/** What a call costs at most with today's prices, in wei; without one, what a usual call does. Nothing until the network has told. */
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
