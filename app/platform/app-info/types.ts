export type AppInfo = {
  /** The app's id, such as com.vornel.wallet. */
  bundleId: string;
  version: string;
  buildNumber: string;
  deviceBrand: string;
  deviceModel: string;
  osName: string;
  osVersion: string;
};
