import type { UnknownAction } from '@reduxjs/toolkit';
import { EngineHolder } from '~/core/Engine/holder';
import type { EngineState } from '~/core/Engine/types';
import type { EngineSliceState } from './types';

export const INIT_BG_STATE_KEY = 'INIT_BG_STATE';
export const UPDATE_BG_STATE_KEY = 'UPDATE_BG_STATE';

/** Copies the state of every controller into the store. */
export const initBgState = () => ({ type: INIT_BG_STATE_KEY }) as const;
/** Copies the state of one controller into the store. */
export const updateBgState = (payload: { key: keyof EngineState }) => ({ type: UPDATE_BG_STATE_KEY, payload }) as const;

const initialState: EngineSliceState = { backgroundState: {} };

/**
 * Mirrors the Engine's state in the store. It reads the Engine when the action is reduced, which combines several
 * pending changes.
 */
export function engineReducer(state: EngineSliceState = initialState, action: UnknownAction): EngineSliceState {
  if (action.type === INIT_BG_STATE_KEY) return { backgroundState: { ...EngineHolder.state } };
  if (action.type !== UPDATE_BG_STATE_KEY || !action.payload) return state;
  const { key } = action.payload as { key: keyof EngineState };
  return { backgroundState: { ...state.backgroundState, [key]: EngineHolder.state[key] } };
}
