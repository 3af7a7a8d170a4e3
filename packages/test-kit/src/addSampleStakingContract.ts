import { buildEvmCaip19AssetId, type CaipAssetType, STAKING_CONTRACT_ADDRESS_BY_CHAINID } from '@nembra/primitives';

const ADDRESS = '0x57a4ed0000000000000000000000000000000001';

/** Adds a staking pool on Ethereum for the tests of the calling file, and returns the id of a position in it. */
export function addSampleStakingContract(): CaipAssetType {
  Object.assign(STAKING_CONTRACT_ADDRESS_BY_CHAINID, { '0x1': ADDRESS });
  return buildEvmCaip19AssetId(ADDRESS, '0x1');
}
