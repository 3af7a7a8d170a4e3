import { Tag } from '@nembra/design-system';
import { strings } from '~/locales/i18n';

export const AssetInactiveBadgeTestIds = { BADGE: 'asset-inactive-badge' } as const;

/** Marks a token that the account cannot receive yet. */
export function AssetInactiveBadge() {
  return (
    <Tag severity="warning" twClassName="self-center rounded-full" testID={AssetInactiveBadgeTestIds.BADGE}>
      {strings('asset_activation.inactive')}
    </Tag>
  );
}
