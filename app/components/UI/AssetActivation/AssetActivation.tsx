import { BannerAlert, HelpText } from '@nembra/design-system';
import { useSelector } from 'react-redux';
import type { TokenMenuItem, TokenPage } from '~/components/UI/TokenDetails';
import { strings } from '~/locales/i18n';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { formatAssetAmount } from '~/util/assets';
import { AssetInactiveBadge } from './AssetInactiveBadge';
import { type ActivatableToken, useAssetActivation } from './useAssetActivation';
import { useSpendableBalance } from './useSpendableBalance';

/** Badge of a token that the account cannot receive yet, in the header of its page and in the list. */
export function InactiveMark({ token }: { token: ActivatableToken }) {
  return useAssetActivation(token)?.isActive === false ? <AssetInactiveBadge /> : null;
}

/** Explains why a token must be activated, with a button to activate it. */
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

/** Shown below the balance of a native coin when part of it cannot be sent. */
export function SpendableNote({ token: { assetId, chainId, symbol = '' }, balance: { amount } }: TokenPage) {
  const { spendableBalance } = useSpendableBalance({ assetId, balance: amount });
  const isHidden = useSelector(selectPrivacyMode);
  if (spendableBalance === undefined || isHidden) return null;
  const spendable = `${formatAssetAmount(spendableBalance, chainId)} ${symbol}`;
  return <HelpText twClassName="pb-4">{strings('asset_activation.spendable', { spendable })}</HelpText>;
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
