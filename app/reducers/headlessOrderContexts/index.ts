import type { UnknownAction } from '@reduxjs/toolkit';
import type { CreatedActions } from '~/reducers/createSliceReducer';
import type { HeadlessOrderContextsState } from './types';

export type * from './types';

type Action = CreatedActions<typeof import('~/actions/headlessOrderContexts')>;

export const HEADLESS_ORDER_CONTEXT_TTL_MS = 2_592_000_000;

export function headlessOrderContextsReducer(
  state: HeadlessOrderContextsState = {},
  unknown: UnknownAction,
): HeadlessOrderContextsState {
  const action = unknown as Action;
  switch (action.type) {
    case 'SET_HEADLESS_ORDER_CONTEXT_ENTRY': {
      const { key, context, now } = action;
      const young = Object.entries(state).filter(
        ([, { createdAt }]) => now - createdAt <= HEADLESS_ORDER_CONTEXT_TTL_MS,
      );
      return { ...Object.fromEntries(young), [key]: { ...context, createdAt: now } };
    }
    case 'REMOVE_HEADLESS_ORDER_CONTEXT_ENTRY':
      return Object.fromEntries(Object.entries(state).filter(([key]) => key !== action.key));
    case 'CLEAR_HEADLESS_ORDER_CONTEXTS':
      return {};
    default:
      return state;
  }
}
