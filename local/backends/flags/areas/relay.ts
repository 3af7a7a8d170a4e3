/** Enables smart transactions on BNB Smart Chain, and payments without fees on Monad. */
export const relayFlags = {
  gasFeesSponsoredNetwork: { '0x8f': true },
  smartTransactionsAllowedRpcHosts: ['localhost', '127.0.0.1'],
  smartTransactionsNetworks: { '0x38': { isActive: true, batchStatusPollingInterval: 1000 } },
};
