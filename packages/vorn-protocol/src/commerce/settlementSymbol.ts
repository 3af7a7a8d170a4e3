const TEST_CHAIN_ID = 11155420;

/** What the settlement token is called on a chain. */
export function getVornSettlementSymbol(chainId: number): string {
  return chainId === TEST_CHAIN_ID ? 'mUSDT' : 'USDT';
}
