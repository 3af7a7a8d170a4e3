export { ActivationNotice, InactiveMark, useDeactivateItem } from './AssetActivation';
export { AssetInactiveBadge, AssetInactiveBadgeTestIds } from './AssetInactiveBadge';
