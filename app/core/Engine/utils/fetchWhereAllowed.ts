import type { FetchFunction } from '@nembra/controller-host';
import { ReduxService } from '~/core/redux/ReduxService';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';

/** For services that the user may switch off. Where that has been done they are not asked. */
export const fetchWhereAllowed: FetchFunction = onlyWhereAllowed((...args) => fetch(...args));

export function onlyWhereAllowed(fetchFunction: FetchFunction): FetchFunction {
  return async (...args) => {
    if (!selectBasicFunctionalityEnabled(ReduxService.store.getState())) throw new Error('Basic functionality is off');
    return fetchFunction(...args);
  };
}
