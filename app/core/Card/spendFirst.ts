import { type CardFundingToken, isSameFundingAsset } from '@nembra/card-controller';
import { EngineHolder } from '~/core/Engine/holder';

/** Makes the card pay from this token first. It must be one that the card may spend already. */
export async function spendFirst({ walletAddress, symbol, caipChainId: chainId }: CardFundingToken): Promise<void> {
  const { CardController } = EngineHolder.context;
  const { fundingAssets = [] } = CardController.state.cardHomeData ?? {};
  const chosen = fundingAssets.find((asset) => isSameFundingAsset(asset, { walletAddress, symbol, chainId }));
  if (!chosen) throw new Error('The issuer does not list this token');
  await CardController.updateAssetPriority(chosen, fundingAssets);
}
