import { createTestClient, http, parseAbi, parseUnits, publicActions, walletActions } from 'viem';
import { KUSD_DECIMALS, KUSD_TOKEN_ADDRESS } from '~/constants/kusd';
import { worldUrl } from './worldUrl';

const MINT_ABI = parseAbi(['function mint(address to, uint256 amount)']);
const BANK = '0x00000000000000000000000000000000000ba4c0';

/** Sends kUSD to an address on the money account's chain. */
export async function giveKusd(to: `0x${string}`, amount: string): Promise<void> {
  const chain = createTestClient({ mode: 'anvil', transport: http(`${worldUrl}/control/chains/143`) })
    .extend(publicActions)
    .extend(walletActions);
  await chain.setBalance({ address: BANK, value: 10n ** 18n });
  await chain.impersonateAccount({ address: BANK });
  const hash = await chain.writeContract({
    account: BANK,
    chain: null,
    address: KUSD_TOKEN_ADDRESS,
    abi: MINT_ABI,
    functionName: 'mint',
    args: [to, parseUnits(amount, KUSD_DECIMALS)],
  });
  await chain.waitForTransactionReceipt({ hash });
}
