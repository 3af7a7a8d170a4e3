/*
 * Holds the SDK's connections and approvals. Each reset action carries a complete map that takes
 * the place of the stored one, so its sender has to include the entries that should stay.
 */
import { DISCONNECT_ALL, RESET_APPROVED_HOSTS, RESET_CONNECTIONS, RESET_DAPP_CONNECTIONS } from '~/actions/sdk';
import { type CreatedActions, createSliceReducer } from '~/reducers/createSliceReducer';
import type { SDKState } from './types';

type Action = CreatedActions<typeof import('~/actions/sdk')>;

export const sdkReducer = createSliceReducer<SDKState, Action>(
  { connections: {}, approvedHosts: {}, dappConnections: {} },
  {
    [RESET_CONNECTIONS]: ({ connections }) => ({ connections }),
    [RESET_APPROVED_HOSTS]: ({ approvedHosts }) => ({ approvedHosts }),
    [RESET_DAPP_CONNECTIONS]: ({ dappConnections }) => ({ dappConnections }),
    // Entries are kept and only marked, so their keys and approval times remain.
    [DISCONNECT_ALL]: (_action, { connections }) => ({
      connections: Object.fromEntries(
        Object.entries(connections).map(([id, connection]) => [id, { ...connection, connected: false }]),
      ),
    }),
  },
);
