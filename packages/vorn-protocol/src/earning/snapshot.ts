import type { VornPublicConfig } from '../config/types';
import { fieldsOf, requireVornChainId, requireVornDateTime, requireVornWholeNumber } from '../fields';
import { VornApiError } from '../VornApiError';

/** The block at which a response was computed. */
export type VornSnapshot = { chainId: number; blockNumber: number; asOf: string };

export function parseSnapshot(value: unknown, label: string, config: VornPublicConfig): VornSnapshot {
  const { data, required } = fieldsOf(value, label);
  const chainId = requireVornChainId(data.chainId, label);
  if (chainId !== config.chainId) throw new VornApiError(`VORN ${label} chain is invalid`);
  return {
    chainId,
    blockNumber: required('blockNumber', requireVornWholeNumber),
    asOf: required('asOf', requireVornDateTime),
  };
}
