import { isBtcMainnetAddress, isSolanaAddress, isStellarAddress, isTronAddress } from '@nembra/primitives';
import { controlWorld } from '../controlWorld';

/** Pays on the chain that the address belongs to. */
export async function payElsewhere(account: { worldUrl: string; address: string }): Promise<string | undefined> {
  const { worldUrl, address } = account;
  const { run } = controlWorld(worldUrl);
  if (isTronAddress(address)) return String(await run('tron', 'fund', { address }));
  if (isStellarAddress(address)) return String(await run('stellar', 'fund', { address }));

  if (isBtcMainnetAddress(address)) return String(await run('bitcoin', 'fund', { address }));
  // Of these every 32 bytes are one, so they come last.
  if (isSolanaAddress(address)) return String(await run('solana', 'fund', { address }));
  return undefined;
}
