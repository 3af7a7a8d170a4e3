import type { SDKConnect } from './SDKConnect';

let instance: SDKConnect | undefined;

/** Returns the running instance. Connections get it from here, because importing its class would make a cycle. */
export const getSDKConnect = (): SDKConnect | undefined => instance;

export const holdSDKConnect = (held: SDKConnect | undefined): void => {
  instance = held;
};
