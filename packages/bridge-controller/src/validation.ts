import { isNonEvmChainId } from '@nembra/primitives';
import * as v from 'valibot';
import {
  BatchSellTradesResponseSchema,
  QuoteResponseSchemaV1,
  QuoteStreamCompleteSchema,
  TokenFeatureSchema,
} from './schemas';
import type { BridgeQuoteRequest, DraftQuoteRequest } from './types';

const TEXT_KEYS = ['srcTokenAddress', 'destTokenAddress', 'srcChainId', 'destChainId', 'walletAddress'] as const;

/** Whether the request is complete enough to fetch quotes. */
export function isValidQuoteRequest(request: DraftQuoteRequest, requireAmount = true): request is BridgeQuoteRequest {
  const { srcChainId, destChainId, destWalletAddress, slippage, srcTokenAmount } = request;
  const isText = (value: unknown) => typeof value === 'string' && value !== '';
  if (!TEXT_KEYS.every((key) => isText(request[key]))) return false;
  const leavesItsKind =
    srcChainId !== destChainId && [srcChainId, destChainId].some((chainId) => isNonEvmChainId(chainId as string));
  if (leavesItsKind && !isText(destWalletAddress)) return false;
  if (slippage !== undefined && (typeof slippage !== 'number' || Number.isNaN(slippage))) return false;
  return !requireAmount || (typeof srcTokenAmount === 'string' && /^[1-9]\d*$/.test(srcTokenAmount));
}

export const isValidBatchSellQuoteRequest = (requests: readonly DraftQuoteRequest[], requireAmount = true): boolean =>
  requests.every((request) => isValidQuoteRequest(request, requireAmount));

/** The created functions return true, or throw the schema's error. */
const createValidator =
  <Schema extends v.GenericSchema>(schema: Schema) =>
  (value: unknown): true => {
    v.parse(schema, value);
    return true;
  };

export const validateQuoteResponseV1 = createValidator(QuoteResponseSchemaV1);
export const validateTokenFeature = createValidator(TokenFeatureSchema);
export const validateQuoteStreamComplete = createValidator(QuoteStreamCompleteSchema);
export const validateBatchSellTradesResponse = createValidator(BatchSellTradesResponseSchema);

type StructuralError = Pick<v.ValiError<v.GenericSchema>, 'issues'>;
const pathOf = (issue: v.BaseIssue<unknown>) => v.getDotPath(issue) ?? '';

/** One line for each issue. The answer's content is left out. */
export function formatStructErrors({ issues }: StructuralError): string[] {
  const [{ type }] = issues;
  const lines = issues.map((issue) => `At path: ${pathOf(issue) || '<root>'} (${type}) -- ${issue.message}`);
  return [...new Set(lines)];
}

/** "<bridge>|<path>" for each issue of one quote. */
export function toValidationFailures(error: unknown, item: unknown): string[] {
  if (!v.isValiError(error)) return [];
  return error.issues.map((issue) => `${bridgeOf(issue.path?.[0]?.input ?? item)}|${pathOf(issue) || 'unknown'}`);
}

function bridgeOf(item: unknown): string {
  const quote = (item as { quote?: { bridgeId?: unknown; bridges?: unknown[] } } | undefined)?.quote;
  const name = quote?.bridgeId ?? (Array.isArray(quote?.bridges) ? quote.bridges[0] : undefined);
  return typeof name === 'string' && name ? name.slice(0, 100) : 'unknown';
}
