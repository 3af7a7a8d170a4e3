import type { TokenStandardAndDetails } from '@nembra/assets-contract-controller';
import { EngineHolder } from '~/core/Engine/holder';

/** What a token's contract says of itself, and how much of it the user has. */
export async function getTokenDetails(
  tokenAddress: string,
  userAddress?: string,
  tokenId?: string,
  networkClientId?: string,
): Promise<Partial<TokenStandardAndDetails>> {
  const { AssetsContractController } = EngineHolder.context;
  const { standard, name, symbol, decimals, balance } = await AssetsContractController.getTokenStandardAndDetails(
    tokenAddress,
    userAddress,
    tokenId,
    networkClientId,
  );
  return standard === 'ERC20' ? { symbol, decimals, standard, balance } : { name, symbol, standard };
}
