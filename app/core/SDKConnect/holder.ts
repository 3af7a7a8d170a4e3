import type { SDKConnect } from './SDKConnect';

let instance: SDKConnect | undefined;

/** The instance, where one runs. It holds the connections, which only come to it through here. */
export const getSDKConnect = (): SDKConnect | undefined => instance;

export const holdSDKConnect = (held: SDKConnect | undefined): void => {
  instance = held;
};
