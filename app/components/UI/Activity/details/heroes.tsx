import { type ActivityItem, getHumanReadableTokenAmount, getMainToken } from '@nembra/activity-formatting';
import { BannerAlert, Box, Figure, Text, TextColor, TextVariant } from '@nembra/design-system';
import { toFormattedAddress } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { NftMediaView } from '~/components/UI/NftMedia';
import { locale, strings } from '~/locales/i18n';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { formatAmountMaxPrecision } from '~/util/amounts';
import { getNetworkImageSource } from '~/util/networks';
import { ActivityListItemRowIcon } from '../row/ActivityListItemRowIcon';
import { useActivityListItemRowContent } from '../row/useActivityListItemRowContent';
import { useItemNft } from '../source/useItemNft';
import { ActivityDetailsSelectorsIDs } from '../testIds';

/** The exact amount of an item, with its value and the other party below. */
export function ActivityDetailsAmountHeader({ item }: { item: ActivityItem }) {
  const { title, subtitle, fiatAmount, sign, hasArrived, unverifiedAddress } = useActivityListItemRowContent(item);
  const isHidden = useSelector(selectPrivacyMode);
  const token = getMainToken(item);
  const nft = useItemNft(item);
  const amount = getHumanReadableTokenAmount(token);
  // "$5 to Maya" is one phrase; "$5, ETH to USDC" are two facts, so they get a comma.
  const line = [fiatAmount, subtitle].filter(Boolean).join(item.data.destinationToken ? ', ' : ' ');
  return (
    <Box twClassName="gap-2 pb-3" testID={ActivityDetailsSelectorsIDs.AMOUNT_HEADER}>
      {nft ? <NftMediaView collectible={nft} small /> : null}
      {amount === undefined ? (
        <Text variant={TextVariant.HeadingLg}>
          {token ? (token.symbol ?? strings('activity_details.unknown_token')) : title}
        </Text>
      ) : (
        <Figure
          amount={(Number(amount) ? sign : '') + formatAmountMaxPrecision(locale, amount)}
          unit={token?.symbol ?? ' '}
          color={hasArrived ? TextColor.SuccessDefault : undefined}
          isHidden={isHidden}
        />
      )}
      {line ? <Text color={TextColor.TextAlternative}>{line}</Text> : null}
      {unverifiedAddress ? (
        <BannerAlert
          severity="warning"
          title={strings('token.unverified')}
          description={strings('token.unverified_description', { address: toFormattedAddress(unverifiedAddress) })}
        />
      ) : null}
    </Box>
  );
}

export function ActivityDetailsApprovalTokenSection({ item }: { item: ActivityItem }) {
  const { avatarTokens, primaryAmount } = useActivityListItemRowContent(item);
  const [token = { direction: 'out' as const }] = avatarTokens;
  return (
    <Box twClassName="flex-row items-center gap-4 pb-3" testID={ActivityDetailsSelectorsIDs.AMOUNT_HEADER}>
      <ActivityListItemRowIcon
        tokens={[token]}
        networkImageSource={getNetworkImageSource({ chainId: item.chainId })}
        testIdSuffix="details"
      />
      <Text variant={TextVariant.HeadingLg} twClassName="shrink">
        {token.symbol ? primaryAmount : strings('activity_details.unknown_token')}
      </Text>
    </Box>
  );
}
