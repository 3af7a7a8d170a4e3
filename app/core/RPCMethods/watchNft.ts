import { NftError, type NftStandard } from '@nembra/nft-controller';
import { type Hex, rpcErrors } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import type { SuggestedAsset } from './types';

export const isNftStandard = (type: unknown): type is NftStandard => type === 'ERC721' || type === 'ERC1155';

/** Suggests an NFT that belongs to the account on chain. Its picture is requested only after the user has agreed. */
export async function suggestNft(
  { address, tokenId, standard }: { address: Hex; tokenId: unknown; standard: NftStandard },
  { interactingAddress, networkClientId }: { interactingAddress: Hex; networkClientId: string },
): Promise<SuggestedAsset> {
  if (typeof tokenId !== 'string') throw rpcErrors.invalidParams('The token ID has to be given as text.');
  const { AssetsContractController, NftController } = EngineHolder.context;
  const nft = await NftController.findOwnedNft(address, tokenId, networkClientId, {
    userAddress: interactingAddress,
  }).catch(fail);
  if (nft.standard !== standard) throw rpcErrors.invalidParams(`The contract is of type ${nft.standard}.`);
  const name = await AssetsContractController.getERC721AssetName(nft.address, networkClientId).catch(() => undefined);
  return {
    asset: { address: nft.address, tokenId: nft.tokenId, standard, ...(name && { name }) },
    list: ({ address: owner }) =>
      NftController.addNft(nft.address, nft.tokenId, networkClientId, { userAddress: owner }).catch(fail),
  };
}

const MESSAGES = {
  address: 'Invalid address.',
  'token-id': 'The token ID has to be a whole number in decimals.',
  'no-nft': 'There is no collection of NFTs at this address on the active network.',
  'not-owned': 'The account does not own this NFT.',
};

function fail(error: unknown): never {
  if (!(error instanceof NftError)) throw error;
  if (error.reason === 'unreachable') throw rpcErrors.resourceUnavailable('The network did not answer.');
  throw rpcErrors.invalidParams(MESSAGES[error.reason]);
}
