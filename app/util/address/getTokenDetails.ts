import type { TokenStandardAndDetails } from '@nembra/assets-contract-controller';
import { EngineHolder } from '~/core/Engine/holder';

/** A token's details as its contract gives them, and the user's balance. */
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
