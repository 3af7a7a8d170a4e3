import { isStellarAddress, isTronAddress } from '@nembra/primitives';
import { controlWorld } from '../controlWorld';

/** Pays on Tron or Stellar, whichever the address belongs to. */
export async function payElsewhere(account: { worldUrl: string; address: string }): Promise<string | undefined> {
  const { worldUrl, address } = account;
  const { run } = controlWorld(worldUrl);
  if (isTronAddress(address)) return String(await run('tron', 'fund', { address }));
  if (isStellarAddress(address)) return String(await run('stellar', 'fund', { address }));
  return undefined;
}
