/**
 * Picks the settlement token's symbol: "mUSDT" on one chain, otherwise "USDT".
 */
const TEST_CHAIN_ID = 11155420;

export function getVornSettlementSymbol(chainId: number): string {
  return chainId === TEST_CHAIN_ID ? 'mUSDT' : 'USDT';
}
