/** Reads token contracts: standard, name, symbol, decimals, balances and the addresses of descriptions. */
export * from './AssetsContractController';
