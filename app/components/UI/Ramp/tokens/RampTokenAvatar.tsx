import type { AvatarBaseSize } from '@nembra/design-system';
import { isCaipAssetType, parseCaipAssetType, ZERO_ADDRESS } from '@nembra/primitives';
import type { RampsToken } from '@nembra/ramps-controller';
import { TokenAvatar } from '~/components/UI/Tokens';

type RampTokenAvatarProps = {
  token: Pick<RampsToken, 'assetId' | 'name' | 'symbol' | 'iconUrl'>;
  size?: AvatarBaseSize;
  /** False if the network's name is shown beside the icon. */
  hasBadge?: boolean;
};

export function RampTokenAvatar({ token: { assetId, name, symbol = '', iconUrl }, ...props }: RampTokenAvatarProps) {
  if (!isCaipAssetType(assetId)) return null;
  const { chainId, assetNamespace, assetReference } = parseCaipAssetType(assetId);
  const address = assetNamespace === 'slip44' ? ZERO_ADDRESS : assetReference;
  return <TokenAvatar address={address} chainId={chainId} name={name || symbol} image={iconUrl} {...props} />;
}
