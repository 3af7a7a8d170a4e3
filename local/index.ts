/** What tests use of the local world. */
export { dollarPrices, dollarRates } from './backends/prices/markets';
export { screenedAddresses } from './backends/security-alerts/addresses';
export { VORN_ROOT_WALLET } from './backends/vorn/ReferralTree';
export { connectToChain } from './chain/connectToChain';
export { compileContract, readContract } from './chain/contracts';
export { fundAccount } from './chain/fundAccount';
export { mainNetworks, type NetworkName, networks } from './chain/networks';
export { AGGREGATOR, stablecoins, tokens } from './chain/tokens';
export { VORN_CHAIN_ID, vornTokens } from './chain/vornTokens';
export { controlWorld, type RecordedRequest } from './controlWorld';
export { type LocalWorld, type LocalWorldOptions, startLocalWorld } from './server';
export { type TestWallet, testWallets } from './wallets';
