/** Fixed addresses of the local back ends, also for tests that run in a browser. */
export { scannedAddresses, scannedSites } from './backends/phishing/hosts';
export { screenedAddresses } from './backends/security-alerts/addresses';
export { baseDollar, cardContracts, cardNetworks, cardSpendersOnSolana } from './chain/cardPlaces';
export { foreignAssets } from './chain/foreignAssets';
export { judgedTokens } from './chain/judgedTokens';
export { LENDING_POOL, lentTokens } from './chain/lendingPlaces';
export { kusd, MONEY_CHAIN_ID, moneyContracts, vaultShares } from './chain/moneyPlaces';
export { solverContracts } from './chain/payPlaces';
export { permitContracts } from './chain/permitContracts';
export { collections } from './chain/pieces/collections';
export { polymarketContracts, predictFees } from './chain/polymarketContracts';
export { TIVRA_CHAIN_ID, tivraToken } from './chain/rewardTokens';
export { puddle, swapContracts } from './chain/swapPlaces';
export { BANK, BATCH_EXECUTOR, stablecoins, tokens } from './chain/tokens';
