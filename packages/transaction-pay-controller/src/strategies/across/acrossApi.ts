/*
 * Talks to the Across HTTP service and validates its answers before other code sees them. One call
 * asks for a swap with its approvals and target chain actions, the other looks up a deposit by its
 * transaction reference. The schemas also normalize: call values become decimal strings, whichever
 * notation they came in. An answer that does not fit its schema makes the call throw.
 */
import { fetchJson } from '@nembra/controller-host';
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

const TIMEOUT_MS = 20_000;

/** Whole units, possibly negative: the service reports a bonus as a negative fee. */
const SignedAmountSchema = v.custom<string>(
  (value) => typeof value === 'string' && isDecimalAmount(value.replace(/^-/, '')),
);
/**
 * Accepts '0x' explicitly, since a call that only sends coins has no data.
 */
const BytesSchema = v.custom<Hex>((value) => value === '0x' || isHex(value));
/** Decimal or hexadecimal string. */
const ValueSchema = v.pipe(
  v.custom<string>((value) => readAmount(value) !== undefined),
  v.transform((value) => BigInt(value).toString()),
);

/**
 * The chain is optional here because approvals may leave it out; getAcrossOrderedTransactions then
 * takes the chain of the swap.
 */
const AcrossTransactionSchema = v.object({
  chainId: v.optional(ChainNumberSchema),
  to: AddressSchema,
  data: BytesSchema,
  value: v.optional(ValueSchema),
  maxFeePerGas: detail(ValueSchema),
  maxPriorityFeePerGas: detail(ValueSchema),
});
const AcrossTokenSchema = v.object({ address: AddressSchema, chainId: ChainNumberSchema, decimals: DecimalsSchema });
const FeeSchema = detail(v.object({ amountUsd: detail(SignedAmountSchema) }));

/**
 * Both tokens and the swap are required, while amounts, fees and approvals may be missing, so
 * readers need a fallback for each of those. Spreading the transaction entries and then replacing
 * `chainId` makes the chain mandatory for the swap, which the approvals rely on.
 */
export const AcrossSwapApprovalSchema = v.object({
  inputAmount: v.optional(AmountSchema),
  expectedOutputAmount: v.optional(AmountSchema),
  minOutputAmount: v.optional(AmountSchema),
  inputToken: AcrossTokenSchema,
  outputToken: AcrossTokenSchema,
  fees: detail(v.object({ total: FeeSchema, app: FeeSchema })),
  expectedFillTime: detail(CountSchema),
  swapTx: v.object({ ...AcrossTransactionSchema.entries, chainId: ChainNumberSchema }),
  approvalTxns: v.optional(v.array(AcrossTransactionSchema)),
});
export type AcrossSwapApproval = v.InferOutput<typeof AcrossSwapApprovalSchema>;
export type AcrossTransaction = v.InferOutput<typeof AcrossTransactionSchema>;

/**
 * A full transaction hash has 66 characters: '0x' and 64 hexadecimal digits.
 */
const HashSchema = detail(v.custom<Hex>((value) => isHex(value) && value.length === 66));
const AcrossDepositStatusSchema = v.object({
  status: detail(v.string()),
  destinationTxHash: HashSchema,
  fillTxnRef: HashSchema,
  fillTxHash: HashSchema,
  txHash: HashSchema,
  depositRefundTxnRef: HashSchema,
});
export type AcrossDepositStatus = v.InferOutput<typeof AcrossDepositStatusSchema>;

/** A call that runs on the target chain with the money that arrived there. */
export type AcrossAction = {
  target: Hex;
  /** For example "function transfer(address to, uint256 value)"; empty when only coins are sent. */
  functionSignature: string;
  /**
   * One entry for each parameter of the signature, in the same order. Array parameters such as
   * bytes[] are passed as string arrays.
   */
  args: { value: string | string[]; populateDynamically: boolean }[];
  value: string;
  isNativeTransfer: boolean;
  populateCallValueDynamically: boolean;
};

export const AcrossTradeType = { exactInput: 'exactInput', exactOutput: 'exactOutput' } as const;
export type AcrossTradeType = (typeof AcrossTradeType)[keyof typeof AcrossTradeType];

export type AcrossApprovalRequest = {
  /**
   * Sent as the JSON body, whereas the fields that describe the trade go into the query string.
   */
  actions: AcrossAction[];
  amount: string;
  apiBase: string;
  depositor: Hex;
  destinationChainId: Hex;
  inputToken: Hex;
  originChainId: Hex;
  outputToken: Hex;
  recipient: Hex;
  refundAddress?: Hex;
  signal?: AbortSignal;
  slippage?: number;
  tradeType: AcrossTradeType;
};

export async function requestAcrossApproval({
  actions,
  amount,
  apiBase,
  depositor,
  destinationChainId,
  inputToken,
  originChainId,
  outputToken,
  recipient,
  refundAddress,
  signal,
  slippage,
  tradeType,
}: AcrossApprovalRequest): Promise<AcrossSwapApproval> {
  // The service gets chain ids in decimal, so '0xa4b1' is sent as '42161'. Spreading undefined or
  // false adds no key, which leaves absent options out of the query. Slippage is compared with
  // undefined because a slippage of 0 is a real setting and must still be sent.
  const query = new URLSearchParams({
    tradeType,
    amount,
    inputToken,
    outputToken,
    originChainId: BigInt(originChainId).toString(),
    destinationChainId: BigInt(destinationChainId).toString(),
    depositor,
    recipient,
    ...(refundAddress && { refundAddress }),
    ...(slippage !== undefined && { slippage: String(slippage) }),
  });
  const answer = await fetchJson(`${apiBase}/swap/approval?${query}`, {
    method: 'POST',
    headers: { Accept: 'application/json', 'Content-Type': 'application/json' },
    body: JSON.stringify({ actions }),
    signal,
    timeoutMs: TIMEOUT_MS,
  });
  return v.parse(AcrossSwapApprovalSchema, answer);
}

export async function fetchAcrossDepositStatus(apiBase: string, depositTxnRef: string): Promise<AcrossDepositStatus> {
  // URLSearchParams escapes the reference, so it cannot break the query.
  const url = `${apiBase}/deposit/status?${new URLSearchParams({ depositTxnRef })}`;
  const answer = await fetchJson(url, { headers: { Accept: 'application/json' }, timeoutMs: TIMEOUT_MS });
  return v.parse(AcrossDepositStatusSchema, answer);
}
