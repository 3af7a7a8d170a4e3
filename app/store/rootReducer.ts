import { combineReducers, type Reducer, type UnknownAction } from '@reduxjs/toolkit';
import { REHYDRATE } from '~/actions/persist';
import { PERSISTED_SLICE_NAMES, SLICE_NAMES, SLICES, type SliceName } from './slices';
import type { RootState } from './types';

export type PersistedSlices = { [Name in SliceName]?: Partial<RootState[Name]> };

/** Restores the stored slices. */
export const rehydrate = (payload: PersistedSlices) => ({ type: REHYDRATE, payload }) as const;

const reduceSlices = combineReducers(
  Object.fromEntries(SLICE_NAMES.map((name) => [name, SLICES[name].reducer])),
) as unknown as Reducer<RootState, UnknownAction>;

export function rootReducer(state: RootState | undefined, action: UnknownAction): RootState {
  if (action.type !== REHYDRATE || !state) return reduceSlices(state, action);
  return reduceSlices(layOver(state, action.payload as PersistedSlices), action);
}

/** The part of the state that is stored. */
export function pickPersisted(state: PersistedSlices): PersistedSlices {
  const slices = PERSISTED_SLICE_NAMES.flatMap((name) => {
    const { persist } = SLICES[name];
    if (Array.isArray(state[name])) return [[name, state[name]]];
    const transientFields: unknown[] = typeof persist === 'object' ? persist.except : [];
    const fields = Object.entries(state[name] ?? {}).filter(([field]) => !transientFields.includes(field));
    return state[name] ? [[name, Object.fromEntries(fields)]] : [];
  });
  return Object.fromEntries(slices);
}

// Fields that an older version did not store keep their initial values.
function layOver(state: RootState, payload: PersistedSlices): RootState {
  const persisted = Object.entries(pickPersisted(payload)) as [SliceName, object][];
  const slices = persisted.map(([name, slice]) => [name, Array.isArray(slice) ? slice : { ...state[name], ...slice }]);
  return { ...state, ...Object.fromEntries(slices) };
}
