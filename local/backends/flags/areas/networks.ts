export const networksFlags = {
  walletFrameworkRpcFailoverEnabled: true,
};

export const networksFlagScenarios = {
  'no-failover': { walletFrameworkRpcFailoverEnabled: false },
};
