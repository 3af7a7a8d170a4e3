import { isAddress, parseEther, parseUnits } from 'viem';
import { connectToChain } from './connectToChain';
import { MAIN_CHAIN_ID } from './networks';
import { BANK, tokens } from './tokens';

const COINS = '5';
const DOLLARS = '1000';

/** Funds an account with coins and a token on the local Ethereum. */
export async function payOnEthereum({
  worldUrl,
  address,
}: {
  worldUrl: string;
  address: string;
}): Promise<string | undefined> {
  if (!isAddress(address)) return undefined;
  const chain = connectToChain({ worldUrl, chainId: MAIN_CHAIN_ID });
  const { dollar } = tokens;
  // Send a real payment, so that it appears in the account's history. The next mint mines its block.
  await chain.sendTransaction({ account: BANK, to: address, value: parseEther(COINS) });
  await chain.mint({ token: dollar.address, to: address, amount: parseUnits(DOLLARS, dollar.decimals) });
  return `${COINS} ETH and ${DOLLARS} ${dollar.symbol} on Ethereum`;
}
