import type { Hex } from '@nembra/primitives';
import { BANK } from 'local-world/addresses';
import { parseAbi } from 'viem';
import type { connect } from './connect';

const MINT_ABI = parseAbi(['function mint(address to, uint256 amount)']);

type Minting = { address: Hex; to: Hex; amount: bigint };

/** Creates tokens of a local chain for an account, and waits until they are there. */
export async function mintToken(chain: ReturnType<typeof connect>, { address, to, amount }: Minting): Promise<void> {
  const args = [to, amount] as const;
  const hash = await chain.writeContract({
    account: BANK,
    chain: null,
    address,
    abi: MINT_ABI,
    functionName: 'mint',
    args,
  });
  await chain.mine({ blocks: 1 });
  await chain.waitForTransactionReceipt({ hash });
}
