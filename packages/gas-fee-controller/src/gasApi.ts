import { type FetchFunction, fetchJson } from '@nembra/controller-host';
import type { Hex } from '@nembra/primitives';
import * as v from 'valibot';
import { GasEstimateType, type GasFeeData } from './types';

const GweiSchema = v.pipe(v.string(), v.regex(/^\d+(\.\d+)?$/));
const WaitSchema = v.optional(v.number());
const LevelSchema = v.object({
  suggestedMaxFeePerGas: GweiSchema,
  suggestedMaxPriorityFeePerGas: GweiSchema,
  minWaitTimeEstimate: WaitSchema,
  maxWaitTimeEstimate: WaitSchema,
});

/** What "/networks/<chain_id>/suggestedGasFees" answers. */
export const SuggestedGasFeesSchema = v.object({
  low: LevelSchema,
  medium: LevelSchema,
  high: LevelSchema,
  estimatedBaseFee: GweiSchema,
});

/** What "/networks/<chain_id>/gasPrices" answers. */
export const GasPricesSchema = v.object({ low: GweiSchema, medium: GweiSchema, high: GweiSchema });

type ApiRequest = { endpoint: string; clientId: string; chainId: Hex; fetchFunction?: FetchFunction };

export async function fetchSuggestedGasFees(request: ApiRequest): Promise<GasFeeData> {
  const gasFeeEstimates = v.parse(SuggestedGasFeesSchema, await get(request));
  return { gasEstimateType: GasEstimateType.FeeMarket, gasFeeEstimates };
}

export async function fetchGasPrices(request: ApiRequest): Promise<GasFeeData> {
  const gasFeeEstimates = v.parse(GasPricesSchema, await get(request));
  return { gasEstimateType: GasEstimateType.Legacy, gasFeeEstimates };
}

function get({ endpoint, clientId, chainId, fetchFunction }: ApiRequest): Promise<unknown> {
  return fetchJson(endpoint.replace('<chain_id>', String(Number(chainId))), {
    headers: { 'X-Client-Id': clientId },
    // The node answers too, and a payment waits for this.
    timeoutMs: 3_000,
    ...(fetchFunction && { fetchFunction }),
  });
}
