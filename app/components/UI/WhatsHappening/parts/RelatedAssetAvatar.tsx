import { AvatarBaseSize, AvatarToken } from '@nembra/design-system';
import { PerpsAssetLogo } from '~/components/UI/Perps';
import { useSmartImageFallback } from '~/components/UI/Tokens';
import type { RelatedAssetImage } from '../relatedAssets';

const SIZES = new Map<number, AvatarBaseSize>([
  [16, AvatarBaseSize.Xs],
  [24, AvatarBaseSize.Sm],
  [32, AvatarBaseSize.Md],
  [40, AvatarBaseSize.Lg],
  [48, AvatarBaseSize.Xl],
]);

export type RelatedAssetAvatarProps = {
  name: string;
  image?: RelatedAssetImage;
  /** In points. */
  size?: number;
};

export function RelatedAssetAvatar({ name, image, size = 40 }: RelatedAssetAvatarProps) {
  const { source, onError, attempt } = useSmartImageFallback(
    image?.kind === 'png' ? [{ uri: image.uri }] : image?.kind === 'bundled' ? [image.source] : [],
  );
  if (image?.kind === 'perps') return <PerpsAssetLogo symbol={image.symbol} size={size} />;
  return (
    <AvatarToken key={attempt} name={name} src={source} onError={onError} size={SIZES.get(size) ?? AvatarBaseSize.Lg} />
  );
}
