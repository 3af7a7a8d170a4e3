export const networksFlags = {
  walletFrameworkRpcFailoverEnabled: true,
  stellarAccounts: true,
};

export const networksFlagScenarios = {
  'no-failover': { walletFrameworkRpcFailoverEnabled: false },
};
