export { ActivationNotice, InactiveMark, SpendableNote, useDeactivateItem } from './AssetActivation';
export { AssetInactiveBadge, AssetInactiveBadgeTestIds } from './AssetInactiveBadge';
