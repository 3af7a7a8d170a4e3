/*
 * Draws a protocol's picture with a badge for its network. One chain id, in hex where the
 * conversion succeeds, serves both the lookup of the network's name and the badge's image.
 */
import type { DeFiProtocolGroup } from '@nembra/defi-positions-controller';
import { type AvatarBaseSize, AvatarToken, BadgeNetwork, BadgeWrapper } from '@nembra/design-system';
import { useSelector } from 'react-redux';
import { selectNetworkConfigurationByChainId } from '~/selectors/networkController';
import type { RootState } from '~/store/types';
import { getMaybeHexChainId, getNetworkBadgeSource } from '~/util/assets';

export type ProtocolAvatarProps = {
  protocol: Pick<DeFiProtocolGroup, 'name' | 'image' | 'chainId'>;
  size?: AvatarBaseSize;
};

export function ProtocolAvatar({ protocol, size = 'lg' }: ProtocolAvatarProps) {
  const chainId = getMaybeHexChainId(protocol.chainId) ?? protocol.chainId;
  // A network that isn't configured gives undefined here and an empty badge name below. An empty
  // image string likewise counts as no image.
  const networkName = useSelector((state: RootState) => selectNetworkConfigurationByChainId(state, chainId)?.name);
  return (
    <BadgeWrapper badge={<BadgeNetwork name={networkName ?? ''} src={getNetworkBadgeSource(chainId)} />}>
      <AvatarToken name={protocol.name} src={protocol.image ? { uri: protocol.image } : undefined} size={size} />
    </BadgeWrapper>
  );
}
