import { WalletClient } from '@nembra/mobile-wallet-protocol';
import type { Relay } from './openRelay';

type Line = Pick<Relay, 'keymanager' | 'transport' | 'sessionstore'>;

/**
 * Ends sessions without a connection. Their keys are left over when the app was closed while they were being set up.
 */
export async function endStrays(line: Line, known: string[]): Promise<void> {
  const { sessionstore } = line;
  for (const id of sessionstore.list().filter((candidate) => !known.includes(candidate))) {
    const client = new WalletClient(line);
    if (await client.resume(id)) await client.disconnect();
    else await sessionstore.delete(id);
  }
}
