import { createSelectorCreator, lruMemoize } from 'reselect';
import { isDeepEqual } from '~/util/isDeepEqual';

/** Like `createSelector`, but returns the same object as long as its inputs are deeply equal. */
export const createDeepEqualSelector = createSelectorCreator({
  memoize: lruMemoize,
  memoizeOptions: { equalityCheck: isDeepEqual },
  // Returning an input unchanged is useful here, because the first of several equal ones is kept.
  devModeChecks: { identityFunctionCheck: 'never' },
});

/** Wraps a selector so that it returns the same object as long as its result is deeply equal. */
export function keepEqualResult<State, Result>(select: (state: State) => Result): (state: State) => Result {
  let last: Result;
  let kept: Result;
  return (state) => {
    const result = select(state);
    if (result !== last && !isDeepEqual(result, kept)) kept = result;
    last = result;
    return kept;
  };
}
