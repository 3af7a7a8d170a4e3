import { isBtcMainnetAddress, isSolanaAddress, isStellarAddress, isTronAddress } from '@nembra/primitives';
import { controlWorld } from '../controlWorld';

/** Funds an address on its own chain, for the non-EVM chains. */
export async function payElsewhere(account: { worldUrl: string; address: string }): Promise<string | undefined> {
  const { worldUrl, address } = account;
  const { run } = controlWorld(worldUrl);
  if (isTronAddress(address)) return String(await run('tron', 'fund', { address }));
  if (isStellarAddress(address)) return String(await run('stellar', 'fund', { address }));

  if (isBtcMainnetAddress(address)) return String(await run('bitcoin', 'fund', { address }));
  // Check Solana last: any 32 bytes are a valid Solana address.
  if (isSolanaAddress(address)) return String(await run('solana', 'fund', { address }));
  return undefined;
}
