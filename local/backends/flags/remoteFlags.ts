/** The flags of a local run, by key. An area whose feature hangs on a flag switches it on here. */
export const remoteFlags = {
  assetsUnifyState: { enabled: true, featureVersion: '1', tracesEnabled: false, deprecatedControllers: [] },
  tmcuActivityRedesignEnabled: true,
  tmcuTransactionsRedesignEnabled: true,
  walletFrameworkRpcFailoverEnabled: true,
};
