export const NETWORK_ID_UPDATED = 'INPAGE_PROVIDER/NETWORK_ID_UPDATED';
export const NETWORK_ID_WILL_UPDATE = 'INPAGE_PROVIDER/NETWORK_ID_WILL_UPDATE';

export const networkIdUpdated = (networkId: string) => ({ type: NETWORK_ID_UPDATED, networkId }) as const;
/** The id known so far is that of another network. */
export const networkIdWillUpdate = () => ({ type: NETWORK_ID_WILL_UPDATE }) as const;
