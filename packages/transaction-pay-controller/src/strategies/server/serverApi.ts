/*
 * Asks the payment server for quotes, submits an intent to it and reads an intent's status. The
 * three requests take the same path: base URL from the strategy config, askService for the
 * transport, then a valibot schema, so a caller gets checked data or an exception. The schemas
 * also normalise: the numbers of a transaction step come out as decimal strings, whatever notation
 * the server used. The exported step, result and status types are inferred from these schemas, so
 * a change to a schema changes what the quote and submit code can rely on.
 */
import { createModuleLogger } from '@nembra/controller-host';
import {
  AddressSchema,
  AmountSchema,
  CountSchema,
  DecimalAmountSchema,
  detail,
  type Hex,
  isHex,
  type Json,
  readAmount,
  usableEntries,
} from '@nembra/primitives';
import * as v from 'valibot';
import { getPayStrategiesConfig } from '../../flags';
import type { TransactionPayControllerMessenger } from '../../types';
import { askService } from '../../utils/askService';
import { projectLogger } from '../../utils/log';
import type { PlainAuthorization } from '../../utils/normalizeAuthorizationList';

const log = createModuleLogger(projectLogger, 'server-api');

export const ServerTradeType = { ExactInput: 'EXACT_INPUT', ExpectedOutput: 'EXPECTED_OUTPUT' } as const;
export type ServerTradeType = (typeof ServerTradeType)[keyof typeof ServerTradeType];

/** Any other status counts as pending. */
export const ServerStatus = {
  Pending: 'PENDING',
  Confirmed: 'CONFIRMED',
  Failed: 'FAILED',
  Refunded: 'REFUNDED',
} as const;
export type ServerStatus = (typeof ServerStatus)[keyof typeof ServerStatus];

/**
 * '0x' is accepted by itself, so a step without calldata passes whatever isHex says of an empty
 * value.
 */
const BytesSchema = v.custom<Hex>((value) => value === '0x' || isHex(value));
/**
 * Guards the BigInt call in ValueSchema, which would throw on text that is no number. A JSON
 * number becomes text first, so 16 and '16' are read alike, and BigInt turns '0x10' into '16'.
 */
const isQuantity = (value: unknown) => readAmount(typeof value === 'number' ? String(value) : value) !== undefined;
/** A whole number in any notation, read as a decimal string. */
const ValueSchema = v.pipe(
  v.custom<string | number>(isQuantity),
  v.transform((value) => BigInt(value).toString()),
);
const TextSchema = v.pipe(v.string(), v.nonEmpty(), v.maxLength(500));
/**
 * Only undefined is refused. Nested values pass through unchecked, so code that reads a domain,
 * message or body must check what it uses.
 */
const RecordSchema = v.record(
  v.string(),
  v.custom<Json>((value) => value !== undefined),
);

const TransactionStepSchema = v.object({
  to: AddressSchema,
  data: BytesSchema,
  value: ValueSchema,
  gasLimit: detail(ValueSchema),
  maxFeePerGas: detail(ValueSchema),
  maxPriorityFeePerGas: detail(ValueSchema),
});
/**
 * signatureFormat is free text on purpose of the check: postSignatureStepResult gives 'queryParam'
 * and 'rsv' their own treatment and sends other formats in the body without judging the answer's
 * content.
 */
const SignatureStepSchema = v.object({
  sign: v.object({
    domain: RecordSchema,
    types: v.record(v.string(), v.array(v.object({ name: v.string(), type: v.string() }))),
    primaryType: TextSchema,
    value: RecordSchema,
  }),
  post: v.object({
    endpoint: TextSchema,
    method: v.picklist(['POST', 'PUT']),
    body: RecordSchema,
    signatureFormat: v.string(),
  }),
});
export type ServerTransactionStep = v.InferOutput<typeof TransactionStepSchema>;
export type ServerSignatureStep = v.InferOutput<typeof SignatureStepSchema>;
export type ServerStep = ServerTransactionStep | ServerSignatureStep;

/**
 * The 'sign' key alone decides. That holds for parsed steps because v.object drops unknown keys,
 * so a transaction step cannot keep a stray 'sign'.
 */
export const isSignatureStep = (step: ServerStep): step is ServerSignatureStep => 'sign' in step;
export const isTransactionStep = (step: ServerStep): step is ServerTransactionStep => !isSignatureStep(step);

const AmountsSchema = v.object({ raw: AmountSchema, formatted: DecimalAmountSchema });
/**
 * One malformed step, or more than 20 steps, makes the whole result invalid, since running part of
 * a quote would not complete the payment. A bad gasless or duration costs nothing: they fall back
 * to false and 0. The union tries the signature shape first, so an entry that fits both shapes
 * becomes a signature step.
 */
const FulfilledResultSchema = v.object({
  status: v.literal('fulfilled'),
  provider: TextSchema,
  quote: v.object({
    id: TextSchema,
    gasless: v.fallback(v.boolean(), false),
    steps: v.pipe(v.array(v.union([SignatureStepSchema, TransactionStepSchema])), v.maxLength(20)),
    duration: v.fallback(CountSchema, 0),
    fees: v.object({ nembra: DecimalAmountSchema, provider: DecimalAmountSchema }),
    input: AmountsSchema,
    output: AmountsSchema,
  }),
});
/** A provider with no quote, or an invalid one, is skipped; the others still count. */
const ServerQuoteResponseSchema = v.object({ results: usableEntries(FulfilledResultSchema) });
export type ServerResult = v.InferOutput<typeof FulfilledResultSchema>;

const SubmitResponseSchema = v.object({ success: v.boolean(), error: detail(v.string()) });
/**
 * A transaction hash has 32 bytes: '0x' and 64 digits make 66 characters.
 */
const HashSchema = detail(v.custom<Hex>((value) => isHex(value) && value.length === 66));
/**
 * The status is plain text and not a fixed list, so a status that this code does not know still
 * parses and polling goes on.
 */
const StatusResponseSchema = v.object({ status: TextSchema, sourceHash: HashSchema, targetHash: HashSchema });
export type ServerStatusResponse = v.InferOutput<typeof StatusResponseSchema>;

export type ServerCall = { to: Hex; data: Hex; value: Hex };

export type ServerQuoteRequestBody = {
  source: { chainId: number; token: Hex };
  target: { chainId: number; token: Hex };
  amount: string;
  tradeType: ServerTradeType;
  sender: Hex;
  recipient: Hex;
  /** In basis points. */
  slippage: number;
  supportsGasless: boolean;
  /** Calls that run on the target chain with the money that arrived there. */
  calls?: ServerCall[];
  authorizationList?: PlainAuthorization[];
};

export type ServerSubmitBody = {
  provider: string;
  id: string;
  chainId: number;
  to: Hex;
  data: Hex;
  /** Decimal string. */
  value: string;
  authorizationList?: PlainAuthorization[];
};

const post = (body: unknown): RequestInit => ({
  method: 'POST',
  headers: { 'Content-Type': 'application/json' },
  body: JSON.stringify(body),
});

/**
 * Throws if the answer as a whole does not fit the schema. Of the three requests, this one alone
 * takes a signal, so a caller can drop a quote that it no longer needs.
 */
export async function fetchServerQuote(
  messenger: TransactionPayControllerMessenger,
  body: ServerQuoteRequestBody,
  signal?: AbortSignal,
): Promise<ServerResult[]> {
  const url = `${getPayStrategiesConfig(messenger).server.baseUrl}/quote`;
  log('Fetching quote', { url });
  return v.parse(ServerQuoteResponseSchema, await askService(url, { ...post(body), signal })).results;
}

/**
 * A refusal comes back as success: false and does not throw; a failed request or an unreadable
 * answer throws. Callers have to handle both.
 */
export async function submitServerIntent(
  messenger: TransactionPayControllerMessenger,
  body: ServerSubmitBody,
): Promise<v.InferOutput<typeof SubmitResponseSchema>> {
  const url = `${getPayStrategiesConfig(messenger).server.baseUrl}/submit`;
  log('Submitting intent', { url });
  return v.parse(SubmitResponseSchema, await askService(url, post(body)));
}

export async function getServerStatus(
  messenger: TransactionPayControllerMessenger,
  { provider, id, hash }: { provider: string; id: string; hash?: string },
): Promise<ServerStatusResponse> {
  // The hash is spread in only if there is one. URLSearchParams would otherwise turn undefined
  // into the text 'undefined' and send it as a hash.
  const query = new URLSearchParams({ provider, id, ...(hash && { hash }) });
  // The query is added only for the request itself, so the log line below shows the bare URL.
  const url = `${getPayStrategiesConfig(messenger).server.baseUrl}/status`;
  log('Fetching status', { url });
  return v.parse(StatusResponseSchema, await askService(`${url}?${query}`, {}));
}
