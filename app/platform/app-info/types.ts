export type AppInfo = {
  version: string;
  buildNumber: string;
  deviceModel: string;
  osName: string;
  osVersion: string;
};
