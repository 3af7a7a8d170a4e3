import { NETWORK_ID_UPDATED, NETWORK_ID_WILL_UPDATE } from '~/actions/inpageProvider';
import { type CreatedActions, createSliceReducer } from '~/reducers/createSliceReducer';
import type { InpageProviderState } from './types';

type Action = CreatedActions<typeof import('~/actions/inpageProvider')>;

/** The network id for pages until the network has responded. */
export const NETWORK_ID_LOADING = 'loading';

export const inpageProviderReducer = createSliceReducer<InpageProviderState, Action>(
  { networkId: NETWORK_ID_LOADING },
  {
    [NETWORK_ID_UPDATED]: ({ networkId }) => ({ networkId }),
    [NETWORK_ID_WILL_UPDATE]: () => ({ networkId: NETWORK_ID_LOADING }),
  },
);
