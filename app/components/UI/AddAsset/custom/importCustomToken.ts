import type { Hex } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { TraceName, trace } from '~/util/trace';
import { notifyOfImport, showNetworkOfImport, trackTokenAdded } from '../afterImport';

export type CustomToken = { address: string; symbol: string; name: string; decimals: number };

/**
 * Adds a token to the selected account's list, even if it was hidden before. Throws on failure, without a message to
 * the user.
 */
export async function importCustomToken(token: CustomToken, chainId: Hex, networkClientId = ''): Promise<void> {
  await trace({ name: TraceName.ImportTokens }, () =>
    EngineHolder.context.TokensController.addToken({ ...token, name: token.name || token.symbol, networkClientId }),
  );
  showNetworkOfImport([chainId]);
  const failure = 'AddCustomToken.getTokenAddedAnalyticsParams error';
  trackTokenAdded({ ...token, chainId }, { source: 'Custom token', failure });
  notifyOfImport({ added: 1, chosen: 1 });
}
