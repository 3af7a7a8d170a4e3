/*
 * Requests fee estimates from the gas API and checks them before use. Both exported functions send
 * their request through `get`, parse the body with their own schema and label it with the matching
 * estimate type. A failed request or an invalid body rejects the promise, on which the controller
 * turns to the node.
 */
import { type FetchFunction, fetchJson } from '@nembra/controller-host';
import type { Hex } from '@nembra/primitives';
import * as v from 'valibot';
import { parseGwei } from 'viem';
import { GasEstimateType, type GasFeeData } from './types';

/**
 * Plain decimals in gwei, such as "3" or "1.501". Signs, exponents and forms like ".5" are
 * refused.
 */
const GweiSchema = v.pipe(v.string(), v.regex(/^\d{1,30}(\.\d{1,30})?$/));
const LONGEST_WAIT_MS = 24 * 60 * 60 * 1000;
const WaitSchema = v.optional(v.pipe(v.number(), v.minValue(0), v.maxValue(LONGEST_WAIT_MS)));
/**
 * The comparison is in wei as bigint, since as text "10" would come before "9". A tip equal to the
 * maximum passes.
 */
const LevelSchema = v.pipe(
  v.object({
    suggestedMaxFeePerGas: GweiSchema,
    suggestedMaxPriorityFeePerGas: GweiSchema,
    minWaitTimeEstimate: WaitSchema,
    maxWaitTimeEstimate: WaitSchema,
  }),
  v.check(
    (level) => parseGwei(level.suggestedMaxPriorityFeePerGas) <= parseGwei(level.suggestedMaxFeePerGas),
    'The tip is above the maximum',
  ),
);

/** The response of "/networks/<chain_id>/suggestedGasFees". */
const SuggestedGasFeesSchema = v.object({
  low: LevelSchema,
  medium: LevelSchema,
  high: LevelSchema,
  estimatedBaseFee: GweiSchema,
});

/** The response of "/networks/<chain_id>/gasPrices". */
const GasPricesSchema = v.object({ low: GweiSchema, medium: GweiSchema, high: GweiSchema });

type ApiRequest = { endpoint: string; clientId: string; chainId: Hex; fetchFunction?: FetchFunction };

export async function fetchSuggestedGasFees(request: ApiRequest): Promise<GasFeeData> {
  const gasFeeEstimates = v.parse(SuggestedGasFeesSchema, await get(request));
  return { gasEstimateType: GasEstimateType.FeeMarket, gasFeeEstimates };
}

export async function fetchGasPrices(request: ApiRequest): Promise<GasFeeData> {
  const gasFeeEstimates = v.parse(GasPricesSchema, await get(request));
  return { gasEstimateType: GasEstimateType.Legacy, gasFeeEstimates };
}

/**
 * The chain id is hex here but decimal in the URL: 0x38 becomes 56.
 */
function get({ endpoint, clientId, chainId, fetchFunction }: ApiRequest): Promise<unknown> {
  return fetchJson(endpoint.replace('<chain_id>', String(Number(chainId))), {
    headers: { 'X-Client-Id': clientId },
    // Short, since a payment waits for this and the node is an alternative.
    timeoutMs: 3_000,
    ...(fetchFunction && { fetchFunction }),
  });
}
