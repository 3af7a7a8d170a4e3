export type NetworkOnboardedState = {
  /** The chains whose introduction the user has seen. */
  networkOnboardedState: Record<string, boolean>;
  /** The pending introduction, if any. */
  networkState: { showNetworkOnboarding: boolean; nativeToken: string; networkType: string; networkUrl: string };
  /** The last network that was selected right after it was added. */
  switchedNetwork: { networkUrl: string; networkStatus: boolean };
};
