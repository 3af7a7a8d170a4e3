import type { Hex } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { TraceName, trace } from '~/util/trace';
import { notifyOfImport, showNetworkOfImport, trackTokenAdded } from '../afterImport';

export type CustomToken = { address: string; symbol: string; name: string; decimals: number };

/** Lists a token for the selected account, also one that was hidden. Fails, and says nothing, when it cannot. */
export async function importCustomToken(token: CustomToken, chainId: Hex, networkClientId = ''): Promise<void> {
  await trace({ name: TraceName.ImportTokens }, () =>
    EngineHolder.context.TokensController.addToken({ ...token, name: token.name || token.symbol, networkClientId }),
  );
  showNetworkOfImport([chainId]);
  const failure = 'AddCustomToken.getTokenAddedAnalyticsParams error';
  trackTokenAdded({ ...token, chainId }, { source: 'Custom token', failure });
  notifyOfImport({ added: 1, chosen: 1 });
}
