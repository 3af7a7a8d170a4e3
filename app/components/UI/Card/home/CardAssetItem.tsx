import type { CardFundingToken } from '@nembra/card-controller';
import { FundingStatus } from '@nembra/card-controller';
import { ListItem } from '@nembra/design-system';
import { isSameAddress, renderShortAddress } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { TokenAvatar } from '~/components/UI/Tokens';
import { useMask } from '~/hooks/useMask';
import { strings } from '~/locales/i18n';
import { selectSelectedInternalAccountByScope } from '~/selectors/accountTreeController';
import type { CardAssetBalance } from '../hooks/useCardAssetBalances';
import { getCardTokenDisplay, mapCaipChainIdToChainName } from '../util/tokenDisplay';

type CardAssetItemProps = {
  token: CardFundingToken;
  balance: CardAssetBalance | undefined;
  isSelected?: boolean;
  onPress?: () => void;
};

type NamedAsset = Pick<CardFundingToken, 'symbol' | 'caipChainId' | 'isMoneyAccountEntry'>;

/**
 * Returns a name such as "USDC on Base". The money account is named as such, because users do not know the token of
 * its shares.
 */
export const nameOfAsset = ({ symbol, caipChainId, isMoneyAccountEntry }: NamedAsset): string =>
  isMoneyAccountEntry
    ? strings('card.money_account')
    : strings('card.asset_on_network', { symbol, network: mapCaipChainIdToChainName(caipChainId) });

/** A token that the card spends or could spend, with the remaining amount. */
export function CardAssetItem({ token, balance, isSelected, onPress }: CardAssetItemProps) {
  const { symbol, caipChainId, fundingStatus, walletAddress } = token;
  const own = useSelector(selectSelectedInternalAccountByScope)(caipChainId)?.address;
  const isElsewhere =
    own !== undefined && walletAddress !== '' && !token.isMoneyAccountEntry && !isSameAddress(own, walletAddress);
  const mask = useMask();
  const { balanceFiat, balanceFormatted, isUnknown } = balance ?? {};
  const held = balanceFormatted && !isUnknown ? mask(balanceFormatted) : balanceFormatted;
  const status = strings(`card.funding_statuses.${fundingStatus}`);
  return (
    <ListItem
      avatar={<TokenAvatar {...getCardTokenDisplay(token)} />}
      title={nameOfAsset(token)}
      description={isElsewhere ? `${status} · ${renderShortAddress(walletAddress)}` : status}
      value={balanceFiat ? mask(balanceFiat) : held}
      subvalue={balanceFiat && !token.isMoneyAccountEntry ? held : undefined}
      isSelected={isSelected}
      onPress={onPress}
      testID={`card-asset-${symbol}-${caipChainId}${fundingStatus === FundingStatus.NotEnabled ? '-off' : ''}`}
    />
  );
}
