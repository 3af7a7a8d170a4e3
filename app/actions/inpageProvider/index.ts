export const NETWORK_ID_UPDATED = 'INPAGE_PROVIDER/NETWORK_ID_UPDATED';
export const NETWORK_ID_WILL_UPDATE = 'INPAGE_PROVIDER/NETWORK_ID_WILL_UPDATE';

export const networkIdUpdated = (networkId: string) => ({ type: NETWORK_ID_UPDATED, networkId }) as const;
/** Marks the network id as outdated during a change of network. */
export const networkIdWillUpdate = () => ({ type: NETWORK_ID_WILL_UPDATE }) as const;
