import { createSelectorCreator, lruMemoize } from 'reselect';
import { isDeepEqual } from '~/util/isDeepEqual';

/** Like `createSelector`, but the result stays the same object for as long as the inputs are equal in content. */
export const createDeepEqualSelector = createSelectorCreator({
  memoize: lruMemoize,
  memoizeOptions: { equalityCheck: isDeepEqual },
});
