const TEST_CHAIN_ID = 11155420;

/** The symbol of the settlement token on a chain. */
export function getVornSettlementSymbol(chainId: number): string {
  return chainId === TEST_CHAIN_ID ? 'mUSDT' : 'USDT';
}
