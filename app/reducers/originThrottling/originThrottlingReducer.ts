import { BLOCK_ORIGIN, RESET_ORIGIN_SPAM_STATE, RPC_REQUEST_REJECTED_BY_USER } from '~/actions/originThrottling';
import { type CreatedActions, createSliceReducer } from '~/reducers/createSliceReducer';
import { NUMBER_OF_REJECTIONS_THRESHOLD } from '~/selectors/originThrottling';
import type { OriginThrottlingState } from './types';

type Action = CreatedActions<typeof import('~/actions/originThrottling')>;

/** Rejections that are further apart than this do not count as consecutive. */
export const REJECTION_THRESHOLD_IN_MS = 30_000;

export const originThrottlingReducer = createSliceReducer<OriginThrottlingState, Action>(
  { origins: {} },
  {
    [RPC_REQUEST_REJECTED_BY_USER]: ({ origin, now }, { origins }) => {
      const { rejections, lastRejection } = origins[origin] ?? { rejections: 0, lastRejection: 0 };
      const isInARow = now - lastRejection < REJECTION_THRESHOLD_IN_MS;
      return { origins: { ...origins, [origin]: { rejections: isInARow ? rejections + 1 : 1, lastRejection: now } } };
    },
    [BLOCK_ORIGIN]: ({ origin, now }, { origins }) => ({
      origins: { ...origins, [origin]: { rejections: NUMBER_OF_REJECTIONS_THRESHOLD, lastRejection: now } },
    }),
    [RESET_ORIGIN_SPAM_STATE]: ({ origin }, { origins: { [origin]: _forgotten, ...origins } }) => ({ origins }),
  },
);
