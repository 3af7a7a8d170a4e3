import type { UnknownAction } from '@reduxjs/toolkit';

/** The types of actions that a module's action creators return: `CreatedActions<typeof import('~/actions/user')>`. */
export type CreatedActions<Creators> = {
  [Name in keyof Creators]: Creators[Name] extends (...args: never[]) => infer Action ? Action : never;
}[keyof Creators];

/** For each action type, a function that returns the changed fields. */
export type Changes<State, Action extends { type: string }> = {
  [Type in Action['type']]?: (action: Extract<Action, { type: Type }>, state: State) => Partial<State>;
};

/**
 * Creates a reducer that merges the changed fields into the state. For unknown actions the state stays the same object.
 */
export function createSliceReducer<State extends object, Action extends { type: string }>(
  initialState: State,
  changes: Changes<State, Action>,
) {
  const changeByType = new Map(Object.entries(changes)) as Map<
    string,
    (action: object, state: State) => Partial<State>
  >;
  return (state: State = initialState, action: UnknownAction): State => {
    const change = changeByType.get(action.type);
    return change ? { ...state, ...change(action, state) } : state;
  };
}
