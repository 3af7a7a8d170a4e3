/*
 * Holds the shared vocabulary of the perps traces and builds the tags that a trace starts with.
 * The constants keep tag names and values the same wherever a trace is started, confirmed or
 * failed.
 */
import { getPerpsNetwork, PERPS_CONSTANTS } from '@nembra/perps-controller';
import { getPerpsController } from '../getPerpsAccount';

export const PERPS_CUF_TAG = {
  FEATURE: 'feature',
  LIFECYCLE_CONTEXT: 'lifecycle_context',
  VARIANT: 'variant',
  DIRECTION: 'direction',
  ORDER_TYPE: 'order_type',
  SUCCESS: 'success',
  REASON: 'reason',
  TOAST_POSITION_DELTA_MS: 'toast_position_delta_ms',
  BOUNDARY: 'boundary',
} as const;

export const PERPS_CUF_BOUNDARY = { STREAM: 'stream' } as const;

export const PERPS_CUF_VARIANT = {
  EMPTY: 'empty',
  POSITION: 'position',
  ORDER: 'order',
  FUNDED: 'funded',
  UNFUNDED: 'unfunded',
} as const;

/**
 * A failed trace carries one of these next to a false success tag. `DISCONNECTED` is the default
 * when all pending traces are cleared.
 */
export const PERPS_CUF_END_REASON = {
  ORDER_FAILED: 'order_failed',
  REQUEST_FAILED: 'request_failed',
  EXCEPTION: 'exception',
  STREAM_TIMEOUT: 'stream_timeout',
  SUPERSEDED: 'superseded',
  DISCONNECTED: 'disconnected',
  CONTROLLER_TIMEOUT: 'controller_timeout',
} as const;

export type PerpsCufEndReason = (typeof PERPS_CUF_END_REASON)[keyof typeof PERPS_CUF_END_REASON];
export type PerpsCufTags = Record<string, string | number | boolean>;

/** The tags of every perps performance trace. */
export function buildPerpsCufStartTags(tags: PerpsCufTags = {}): PerpsCufTags {
  // Without a controller, the provider and network tags are left out. The caller's tags come last,
  // so they win over the common ones.
  const state = getPerpsController()?.state;
  return {
    [PERPS_CUF_TAG.FEATURE]: PERPS_CONSTANTS.FeatureName,
    ...(state && { provider: state.activeProvider, network: getPerpsNetwork(state) }),
    ...tags,
  };
}
