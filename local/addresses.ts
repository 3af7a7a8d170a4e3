/** The fixed addresses of the local world, also for tests that run in a browser. */
export { scannedAddresses, scannedSites } from './backends/phishing/hosts';
export { screenedAddresses } from './backends/security-alerts/addresses';
export { collections } from './chain/collections';
export { judgedTokens } from './chain/judgedTokens';
export { permitContracts } from './chain/permitContracts';
export { puddle, swapContracts } from './chain/swapPlaces';
export { BANK, BATCH_EXECUTOR, stablecoins, tokens } from './chain/tokens';
