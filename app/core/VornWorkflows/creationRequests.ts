import {
  getStoredVornCreationRequest,
  storeVornCreationRequest,
  type VornCreationRequest,
  type VornWorkflowKind,
} from '~/util/vorn/workflow-store';

/** A new id at each call. Sent again, a creation must bring its old one. */
export const createRequestId = (prefix: string): string => `${prefix}-${crypto.randomUUID()}`;

/** The request that a record is created with. It stays the same for a quote, also after a restart. */
export async function getOrCreateVornCreationRequest(
  wallet: string,
  chainId: number,
  kind: VornWorkflowKind,
  quoteId: string,
  prefix: string,
  legTerms?: VornCreationRequest['legTerms'],
): Promise<VornCreationRequest> {
  const stored = await getStoredVornCreationRequest(wallet, chainId, kind);
  if (stored?.quoteId === quoteId) return stored;
  const request: VornCreationRequest = { kind, quoteId, requestId: createRequestId(prefix), legTerms };
  await storeVornCreationRequest(wallet, chainId, request);
  return request;
}
