import { createSelectorCreator, lruMemoize } from 'reselect';
import { isDeepEqual } from '~/util/isDeepEqual';

/** Like `createSelector`, but the result stays the same object for as long as the inputs are equal in content. */
export const createDeepEqualSelector = createSelectorCreator({
  memoize: lruMemoize,
  memoizeOptions: { equalityCheck: isDeepEqual },
  // Handing an input on as it is has a use here: the first of equal ones is kept.
  devModeChecks: { identityFunctionCheck: 'never' },
});

/** The same selector, whose answer stays the same object for as long as it is equal in content. */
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
