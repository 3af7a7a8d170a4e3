export type NetworkOnboardedState = {
  /** The chains that the user has been introduced to. */
  networkOnboardedState: Record<string, boolean>;
  /** The introduction that is due, if any. */
  networkState: { showNetworkOnboarding: boolean; nativeToken: string; networkType: string; networkUrl: string };
  /** The network that was last switched to when it was added. */
  switchedNetwork: { networkUrl: string; networkStatus: boolean };
};
