import {
  AddressSchema,
  AmountSchema,
  ChainNumberSchema,
  CountSchema,
  DecimalsSchema,
  detail,
  type Hex,
  isDecimalAmount,
  isHex,
  readAmount,
} from '@nembra/primitives';
import * as v from 'valibot';
import { getFeatureFlags } from '../../flags';
import type { TransactionPayControllerMessenger } from '../../types';
import { askService } from '../../utils/askService';
import type { PlainAuthorization } from '../../utils/normalizeAuthorizationList';

/** The pause between two status requests. */
export const RELAY_POLLING_INTERVAL = 1000;
/** Used when the transaction hash is missing. */
export const FALLBACK_HASH = '0x0';
export const RELAY_PENDING_STATUSES = ['delayed', 'depositing', 'pending', 'submitted', 'waiting'];
export const RELAY_FAILURE_STATUSES = ['failure', 'refund', 'refunded'];

export type RelayCall = { to: Hex; data: Hex; value: string };

export const RelayTradeType = { ExactInput: 'EXACT_INPUT', ExactOutput: 'EXACT_OUTPUT' } as const;
export type RelayTradeType = (typeof RelayTradeType)[keyof typeof RelayTradeType];

export type RelayQuoteRequestBody = {
  user: Hex;
  recipient: Hex;
  refundTo: Hex;
  originChainId: number;
  destinationChainId: number;
  originCurrency: Hex;
  destinationCurrency: Hex;
  /** The amount of the input or of the output, depending on the trade type. */
  amount: string;
  tradeType: RelayTradeType;
  /** In basis points. */
  slippageTolerance?: string;
  authorizationList?: PlainAuthorization[];
  /** Calls that run on the target chain, where their caller holds the output. */
  txs?: RelayCall[];
  /** If set, the input is a plain transfer to an address. */
  useDepositAddress?: boolean;
};

export type RelayExecuteRequestBody = {
  executionKind: 'rawCalls';
  data: RelayCall & { chainId: number; authorizationList?: PlainAuthorization[] };
  executionOptions: { referrer: string; subsidizeFees: boolean };
  requestId: string;
};

const DollarsSchema = v.custom<string>(
  (value) => typeof value === 'string' && isDecimalAmount(value.replace(/^-/, '')),
);
const CurrencySchema = v.object({
  chainId: ChainNumberSchema,
  address: v.custom<Hex>(isHex),
  decimals: DecimalsSchema,
});
const MovedSchema = v.object({
  currency: CurrencySchema,
  amount: AmountSchema,
  amountFormatted: DollarsSchema,
  amountUsd: DollarsSchema,
  minimumAmount: v.optional(AmountSchema),
});
const FeeSchema = detail(
  v.object({
    amountUsd: detail(DollarsSchema),
    amountFormatted: detail(DollarsSchema),
    currency: detail(CurrencySchema),
  }),
);

const StepSchema = v.object({
  id: v.string(),
  kind: v.string(),
  requestId: v.optional(v.string()),
  items: v.array(v.object({ data: v.optional(v.unknown()) })),
});

export const RelayQuoteSchema = v.object({
  steps: v.array(StepSchema),
  fees: v.object({ relayer: FeeSchema, app: FeeSchema, subsidized: FeeSchema }),
  details: v.object({ currencyIn: MovedSchema, currencyOut: MovedSchema, timeEstimate: detail(CountSchema) }),
});
export type RelayQuoteAnswer = v.InferOutput<typeof RelayQuoteSchema>;
export type RelayQuote = RelayQuoteAnswer & { request: RelayQuoteRequestBody };

const StatusSchema = v.object({
  status: v.string(),
  inTxHashes: detail(v.array(v.string())),
  txHashes: detail(v.array(v.string())),
});
export type RelayStatus = v.InferOutput<typeof StatusSchema>;

const post = (body: object, signal?: AbortSignal) => ({
  method: 'POST',
  headers: { 'Content-Type': 'application/json' },
  body: JSON.stringify(body),
  signal,
});

export async function fetchRelayQuote(
  messenger: TransactionPayControllerMessenger,
  body: RelayQuoteRequestBody,
  signal?: AbortSignal,
): Promise<RelayQuote> {
  const answer = await askService(getFeatureFlags(messenger).relayQuoteUrl, post(body, signal));
  return { ...v.parse(RelayQuoteSchema, answer), request: body };
}

export function submitRelayExecute(
  messenger: TransactionPayControllerMessenger,
  body: RelayExecuteRequestBody,
): Promise<unknown> {
  return askService(getFeatureFlags(messenger).relayExecuteUrl, post(body));
}

export async function getRelayStatus(
  messenger: TransactionPayControllerMessenger,
  requestId: string,
): Promise<RelayStatus> {
  const { relayUrl } = messenger.call('TransactionPayController:getServices');
  return v.parse(StatusSchema, await askService(`${relayUrl}/intents/status/v3?requestId=${requestId}`, {}));
}

const AmountText = v.pipe(
  v.union([v.string(), v.number()]),
  v.check((value) => readAmount(String(value)) !== undefined),
  v.transform((value) => BigInt(value).toString()),
);
const StepCallSchema = v.object({
  chainId: v.optional(ChainNumberSchema),
  to: AddressSchema,
  data: v.optional(
    v.custom<Hex>((value) => value === '0x' || isHex(value)),
    '0x',
  ),
  value: v.optional(AmountText, '0'),
  gas: detail(AmountText),
});
export type RelayStepCall = v.InferOutput<typeof StepCallSchema>;

/** The calls that the account sends itself, in order. */
export function getRelayTransactionStepData({ steps }: Pick<RelayQuoteAnswer, 'steps'>): RelayStepCall[] {
  const other = steps.find(({ kind }) => kind !== 'transaction' && kind !== 'signature');
  if (other) throw new Error(`Unsupported step kind: ${other.kind}`);
  return steps
    .filter(({ kind }) => kind === 'transaction')
    .flatMap(({ items }) => items.map(({ data }) => v.parse(StepCallSchema, data)));
}

/** The service's id for the payment. */
export function getRelayRequestId({ steps }: Pick<RelayQuoteAnswer, 'steps'>): string {
  const requestId = steps.findLast((step) => step.requestId)?.requestId;
  if (!requestId || !/^[\w-]{1,100}$/.test(requestId)) throw new Error('The quote has no request id');
  return requestId;
}
