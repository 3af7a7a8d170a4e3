export type AppInfo = {
  version: string;
  buildNumber: string;
  deviceBrand: string;
  deviceModel: string;
  osName: string;
  osVersion: string;
};
