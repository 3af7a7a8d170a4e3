export const networksFlags = {
  walletFrameworkRpcFailoverEnabled: true,
};
