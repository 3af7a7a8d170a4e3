export const sdkConnectV2Texts = {} as const;
