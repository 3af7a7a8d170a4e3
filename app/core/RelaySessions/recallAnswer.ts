import { errorCodes } from '@nembra/primitives';
import { type JournalEntry, recallOutcome } from '~/core/RemoteConnections';

/** Returns the answer to a request that was interrupted by the end of the wallet. */
export async function recallAnswer(entry: JournalEntry): Promise<Record<string, unknown>> {
  const outcome = await recallOutcome(entry);
  const answer = 'result' in outcome ? outcome : { error: { code: errorCodes.rpc.internal, message: outcome.failure } };
  return { id: entry.id, jsonrpc: '2.0', ...answer };
}
