export const assetsFlags = {
  assetsUnifyState: { enabled: true, featureVersion: '1', tracesEnabled: false, deprecatedControllers: [] },
};
