/** What tests use of the local world. */
export type { Backend, Surroundings } from './backends/backend';
export { dollarRates } from './backends/prices/markets';
export { screenedAddresses } from './backends/security-alerts/addresses';
export { VORN_ROOT_WALLET } from './backends/vorn/ReferralTree';
export { connectToChain } from './chain/connectToChain';
export { compileAllContracts, compileContract, readContract } from './chain/contracts';
export { dollarPrices } from './chain/dollarPrices';
export { accountOf } from './chain/keys';
export { mainNetworks, type NetworkName, networks } from './chain/networks';
export { payOnEthereum } from './chain/payOnEthereum';
export { AGGREGATOR, stablecoins, tokens } from './chain/tokens';
export { VORN_CHAIN_ID, vornPlaces, vornTokens } from './chain/vornTokens';
export { controlWorld, type RecordedRequest } from './controlWorld';
export { fundAccount } from './fundAccount';
export { breakLine, readPageHost } from './http';
export { DappClient, type DappClientOptions } from './remote-dapps/DappClient';
export { type LocalWorld, type LocalWorldOptions, startLocalWorld } from './server';
export { type TestWallet, testWallets } from './wallets';
