import type { ActivityItem } from '@nembra/activity-formatting';
import { AvatarIcon, Box, SensitiveText, Text, TextColor, TextVariant } from '@nembra/design-system';
import { getChainIdOfAsset } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { formatFiat } from '~/util/amounts';
import { getNetworkImageSource } from '~/util/networks';
import { ActivityDetailsAmountHeader } from '../details/heroes';
import { ActivityListItemRowIcon } from '../row/ActivityListItemRowIcon';
import { ActivityDetailsSelectorsIDs } from '../testIds';
import { type HeroAsset, resolveTwoAssetData } from './resolveTwoAssetData';
import { useActivityPayMetadata } from './usePayMetadata';
import { usePayToken } from './usePayToken';

/** The amount paid and the amount received, or a single amount if they are the same. */
export function TransactionDetailsHero({ item }: { item: ActivityItem }) {
  const pay = useActivityPayMetadata(item);
  const assets = resolveTwoAssetData(item, pay, usePayToken(pay));
  if (!assets) return <ActivityDetailsAmountHeader item={item} />;
  return (
    <Box twClassName="gap-4 pb-3" testID={ActivityDetailsSelectorsIDs.AMOUNT_HEADER}>
      <AssetLine
        label={strings(item.status === 'pending' ? 'transaction_details.you_pay' : 'activity_details.you_paid')}
        sign="-"
        data={assets.sent}
      />
      <AssetLine
        label={strings(item.status === 'pending' ? 'transaction_details.you_get' : 'activity_details.you_got')}
        sign="+"
        data={assets.received}
        amountColor={item.status === 'success' ? TextColor.SuccessDefault : undefined}
      />
    </Box>
  );
}

type AssetLineProps = { label: string; sign: '-' | '+'; data: HeroAsset; amountColor?: TextColor };

function AssetLine({ label, sign, data: { dollars, token }, amountColor }: AssetLineProps) {
  const isHidden = useSelector(selectPrivacyMode);
  const chainId = token?.assetId && getChainIdOfAsset(token.assetId);
  return (
    <Box gap={1}>
      <Text color={TextColor.TextAlternative}>{label}</Text>
      <Box twClassName="flex-row items-center gap-3">
        {token ? (
          <ActivityListItemRowIcon
            tokens={[token]}
            networkImageSource={chainId ? getNetworkImageSource({ chainId }) : undefined}
            testIdSuffix={label}
          />
        ) : (
          <AvatarIcon iconName="Card" size="lg" />
        )}
        <SensitiveText isHidden={isHidden} variant={TextVariant.DisplayMd} color={amountColor}>
          {sign + formatFiat(dollars, 'usd', 2)}
        </SensitiveText>
      </Box>
    </Box>
  );
}
