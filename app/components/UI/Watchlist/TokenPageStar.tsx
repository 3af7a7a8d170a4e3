import type { TokenPage } from '~/components/UI/TokenDetails';
import { WatchlistStarButton } from './WatchlistStarButton';

export function TokenPageStar({ token }: TokenPage) {
  return <WatchlistStarButton assetId={token.assetId} name={token.name || token.symbol || ''} />;
}
