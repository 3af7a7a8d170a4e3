import type { FetchFunction } from '@nembra/controller-host';
import { ReduxService } from '~/core/redux/ReduxService';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';

/** For services that the user can switch off: while they are off, no request is made. */
export const fetchWhereAllowed: FetchFunction = onlyWhereAllowed((...args) => fetch(...args));

export function onlyWhereAllowed(fetchFunction: FetchFunction): FetchFunction {
  return async (...args) => {
    if (!selectBasicFunctionalityEnabled(ReduxService.store.getState())) throw new Error('Basic functionality is off');
    return fetchFunction(...args);
  };
}
