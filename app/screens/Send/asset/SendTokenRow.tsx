import { ListItem, maskOf, SensitiveTextLength, Tag } from '@nembra/design-system';
import { formatTokenQuantity } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { TokenAvatar } from '~/components/UI/Tokens';
import { locale, strings } from '~/locales/i18n';
import { selectIsTokenUnverified } from '~/selectors/assets/vouchedAssets';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import type { RootState } from '~/store/types';
import { getFormatters } from '~/util/intl';
import { SendAssetSelectorsIDs } from '../testIds';
import type { SendToken } from './selectSendTokens';

const MASK = maskOf(SensitiveTextLength.Short);

/** A token with its network's name: the same coin exists on many networks, and the recipient expects it on one. */
export function SendTokenRow({ token, onPress }: { token: SendToken; onPress(): void }) {
  const { asset, networkName, balance, fiat } = token;
  const isHidden = useSelector(selectPrivacyMode);
  const isUnverified = useSelector((state: RootState) => selectIsTokenUnverified(state, asset));
  const doubt = isUnverified ? strings('token.unverified') : undefined;
  const amount = `${isHidden ? MASK : formatTokenQuantity(balance, locale)} ${asset.symbol}`;
  const value = fiat && (isHidden ? MASK : getFormatters().formatCurrencyWithMinThreshold(fiat.balance, fiat.currency));
  return (
    <ListItem
      testID={SendAssetSelectorsIDs.row(asset.symbol, asset.chainId)}
      accessibilityLabel={[asset.name, doubt, networkName, ...(isHidden ? [] : [amount, value])]
        .filter(Boolean)
        .join(', ')}
      onPress={onPress}
      avatar={<TokenAvatar {...asset} />}
      title={asset.name}
      titleEndAccessory={
        doubt && (
          <Tag severity="warning" twClassName="self-center">
            {doubt}
          </Tag>
        )
      }
      description={networkName}
      value={amount}
      subvalue={value}
    />
  );
}
