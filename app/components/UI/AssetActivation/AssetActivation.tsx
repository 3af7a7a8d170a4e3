import { BannerAlert } from '@nembra/design-system';
import type { TokenMenuItem, TokenPage } from '~/components/UI/TokenDetails';
import { strings } from '~/locales/i18n';
import { AssetInactiveBadge } from './AssetInactiveBadge';
import { useAssetActivation } from './useAssetActivation';

/** In the header of a token that the account cannot receive yet. */
export function InactiveMark({ token }: TokenPage) {
  return useAssetActivation(token)?.isActive === false ? <AssetInactiveBadge /> : null;
}

/** Says what activating a token is for, and does it. */
export function ActivationNotice({ token }: TokenPage) {
  const activation = useAssetActivation(token);
  if (!activation || activation.isActive) return null;
  const symbol = token.symbol ?? '';
  return (
    <BannerAlert
      twClassName="mb-4"
      description={strings('asset_activation.explanation', { symbol })}
      actionButtonLabel={
        activation.isChanging
          ? strings('asset_activation.activating')
          : strings('asset_activation.activate', { symbol })
      }
      actionButtonOnPress={() => activation.isChanging || activation.change(true)}
    />
  );
}

export function useDeactivateItem({ token }: TokenPage): TokenMenuItem | undefined {
  const activation = useAssetActivation(token);
  if (!activation?.isActive) return undefined;
  return {
    label: strings('asset_details.options.deactivate_asset'),
    iconName: 'Trash',
    testID: 'more-actions-deactivate-asset',
    isDisabled: activation.isChanging,
    onPress: () => activation.change(false),
  };
}
