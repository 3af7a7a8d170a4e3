import { ACTIONS, PREFIXES } from '~/constants/deeplinks';

/** The name of the encrypted file with the keys of all sessions. */
export const RELAY_NAME = 'sdk-connect-v2';
export const CONNECTIONS_KEY = 'sdk-connect-v2/connections';

export const DEEPLINK_PREFIX = `${PREFIXES.NEMBRA}${ACTIONS.CONNECT}/mwp`;

export const MAX_CONNECTIONS = 20;
