/*
 * Sends transactions to the simulation service of a chain and checks the shape of its answer. The
 * configuration for the chain is looked up first, then the request is posted as JSON and the body
 * is validated before a caller sees it. Failures of these steps become simulation errors, so
 * callers need not know about HTTP or schema errors.
 */
import { fetchJson, HttpError } from '@nembra/controller-host';
import {
  AddressSchema,
  DecimalsSchema,
  type Hex,
  LabelSchema,
  QuantitySchema,
  usableEntries,
} from '@nembra/primitives';
import * as v from 'valibot';
import type { Authorization } from '../types';
import { messageOf } from '../utils/errors';
import { HexSchema } from '../utils/network';
import { SimulationError, SimulationInvalidResponseError, SimulationUnsupportedError } from './errors';

/** Returns the simulation service of a chain, or undefined when it has none. */
export type GetSimulationConfig = (
  chainId: Hex,
) => Promise<SimulationConfig | undefined> | SimulationConfig | undefined;
export type SimulationConfig = { url: string; headers?: Record<string, string> };

export type SimulatedTransaction = {
  from: Hex;
  to?: Hex;
  data?: Hex;
  value?: Hex;
  gas?: Hex;
  maxFeePerGas?: Hex;
  maxPriorityFeePerGas?: Hex;
  /**
   * `from` names the account that signed the authorization, which the service is told directly in
   * place of a signature.
   */
  authorizationList?: (Pick<Authorization, 'address'> & { from: Hex })[];
};

export type StateOverrides = Record<Hex, { balance?: Hex; code?: Hex }>;

export type SimulationRequest = {
  /** Simulated in this order, in one block. */
  transactions: SimulatedTransaction[];
  overrides?: StateOverrides;
  blockOverrides?: { time?: Hex };
  withCallTrace?: boolean;
  /** Also requests the tokens in which the first transaction's sender could pay a relay. */
  withFeeTokens?: boolean;
  withLogs?: boolean;
  withGas?: boolean;
  withDefaultBlockOverrides?: boolean;
  getSimulationConfig: GetSimulationConfig;
};

const LogSchema = v.object({ address: HexSchema, topics: v.array(HexSchema), data: HexSchema });
export type SimulatedLog = v.InferOutput<typeof LogSchema>;

/**
 * A tree: each call holds its inner calls in `calls` and its own logs in `logs`. Readers have to
 * handle both null and a missing field.
 */
export type CallTrace = {
  from?: Hex;
  to?: Hex | null;
  /** For example "CALL" or "DELEGATECALL". */
  type?: string;
  value?: Hex | null;
  error?: string | null;
  output?: Hex | null;
  calls?: CallTrace[] | null;
  logs?: SimulatedLog[] | null;
};
/**
 * The explicit type is needed because the schema refers to itself, which TypeScript cannot infer.
 * `v.lazy` delays that reference until a nested call is parsed.
 */
const CallTraceSchema: v.GenericSchema<unknown, CallTrace> = v.object({
  from: v.optional(HexSchema),
  to: v.nullish(HexSchema),
  type: v.optional(v.string()),
  value: v.nullish(v.union([QuantitySchema, v.literal('0x')])),
  error: v.nullish(v.string()),
  output: v.nullish(HexSchema),
  calls: v.nullish(v.array(v.lazy(() => CallTraceSchema))),
  logs: v.nullish(v.array(LogSchema)),
});

const GasFeeTokenSchema = v.object({
  tokenAddress: AddressSchema,
  symbol: LabelSchema,
  decimals: DecimalsSchema,
  amount: QuantitySchema,
  balance: QuantitySchema,
  rateWei: QuantitySchema,
  recipient: AddressSchema,
  gas: QuantitySchema,
  gasTransfer: v.optional(QuantitySchema),
  maxFeePerGas: QuantitySchema,
  maxPriorityFeePerGas: QuantitySchema,
});

/**
 * The fields of a result are optional and the list may be empty, so callers have to check for
 * themselves that the number of results and the traces are what they asked for.
 */
export const SimulationResponseSchema = v.object({
  feeTokens: v.optional(usableEntries(GasFeeTokenSchema)),
  transactions: v.array(
    v.object({
      return: v.optional(HexSchema),
      error: v.optional(v.string()),
      gasLimit: v.optional(QuantitySchema),
      gasUsed: v.optional(QuantitySchema),
      callTrace: v.optional(CallTraceSchema),
    }),
  ),
});
export type SimulationResponse = v.InferOutput<typeof SimulationResponseSchema>;
export type SimulationResult = SimulationResponse['transactions'][number];

const TIMEOUT_MS = 10_000;

/** Requests a simulation from the service. Throws only a `SimulationError`. */
export async function simulateTransactions(
  chainId: Hex,
  { getSimulationConfig, ...request }: SimulationRequest,
): Promise<SimulationResponse> {
  // A 404 is read as a chain without simulation. An error that already is a `SimulationError`
  // keeps its class, and others are wrapped with their message.
  const body = await post(chainId, getSimulationConfig, request).catch((error) => {
    if (error instanceof HttpError && error.httpStatus === 404) throw new SimulationUnsupportedError();
    throw error instanceof SimulationError ? error : new SimulationError(messageOf(error));
  });
  const { success, output } = v.safeParse(SimulationResponseSchema, body);
  if (!success) throw new SimulationInvalidResponseError();
  return output;
}

/**
 * Being async, it turns an exception from `getSimulationConfig` into a rejection, which the catch
 * of the caller then converts like a network error.
 */
async function post(chainId: Hex, getSimulationConfig: GetSimulationConfig, request: object): Promise<unknown> {
  const config = await getSimulationConfig(chainId);
  if (!config) throw new SimulationUnsupportedError();
  // The configured headers come last and can replace the content type.
  return fetchJson(config.url, {
    method: 'POST',
    headers: { 'content-type': 'application/json', ...config.headers },
    body: JSON.stringify(request),
    timeoutMs: TIMEOUT_MS,
  });
}
