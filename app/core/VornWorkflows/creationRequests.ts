import {
  getStoredVornCreationRequest,
  storeVornCreationRequest,
  type VornCreationRequest,
  type VornWorkflowKind,
} from '~/util/vorn/workflow-store';

/** Creates a new id at each call. To repeat a creation, send its stored id. */
export const createRequestId = (prefix: string): string => `${prefix}-${crypto.randomUUID()}`;

/** Returns the request for creating a record. It stays the same for a quote, also after a restart. */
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
