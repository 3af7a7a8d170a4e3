import { isUnacknowledged } from '@nembra/activity-formatting';
import {
  getFigureScale,
  IconColor,
  IconSize,
  ListItem as Row,
  Spinner,
  Text,
  TextColor,
  TextVariant,
  useIsTextEnlarged,
} from '@nembra/design-system';
import { memo, type ReactNode } from 'react';
import { MINUTE, SECOND } from '~/constants/time';
import { strings } from '~/locales/i18n';
import { getNetworkImageSource } from '~/util/networks';
import { formatWait } from '../formatDates';
import { PendingActions } from '../replace/PendingActions';
import { useItemNft } from '../source/useItemNft';
import { useNow } from '../source/useNow';
import { useProvenSale } from '../source/useProvenSale';
import type { ActivityRowProps } from '../tables';
import {
  activityListRowItemTestId,
  activityListRowPendingSpinnerTestId,
  activityListRowPrimaryAmountTestId,
  activityListRowSecondaryAmountTestId,
  activityListRowSubtitleTestId,
  activityListRowTitleTestId,
} from '../testIds';
import { ActivityListItemRowIcon } from './ActivityListItemRowIcon';
import { ListItem } from './ListItem';
import { useActivityListItemRowContent } from './useActivityListItemRowContent';

type ActivityListItemRowProps = ActivityRowProps & {
  /** Replaces parts of the standard row's content. */
  content?: Partial<ReturnType<typeof useActivityListItemRowContent>>;
  /** Replaces the token icons. */
  avatar?: ReactNode;
};

// Limits the amount's width: a long token name must not push aside the title.
const AMOUNT_STYLE = { maxWidth: 180 };
/** The width left beside the icon on a small phone. Enlarged amounts get their own line. */
const AMOUNT_LINE = { width: 250 };

/** One activity item as a row. A pending one has buttons to speed it up or cancel it. */
export const ActivityListItemRow = memo(function ActivityListItemRow({
  item: reported,
  index,
  onPress,
  content,
  avatar,
}: ActivityListItemRowProps) {
  const item = useProvenSale(reported);
  const { title, subtitle, avatarTokens, primaryAmount, secondaryAmount, hasArrived } = {
    ...useActivityListItemRowContent(item),
    ...content,
  };
  const nft = useItemNft(item);
  const amountStyle = useIsTextEnlarged() ? undefined : AMOUNT_STYLE;
  const isPending = item.status === 'pending';
  const isFailed = item.status === 'failed';
  const isVoid = isFailed || item.status === 'cancelled';
  const amountColor = hasArrived ? TextColor.SuccessDefault : TextColor.TextDefault;

  return (
    <ListItem>
      <Row
        testID={activityListRowItemTestId(index)}
        onPress={() => onPress(item)}
        accessibilityLabel={[title, primaryAmount, secondaryAmount, subtitle].filter(Boolean).join(', ')}
        avatar={
          avatar ?? (
            <ActivityListItemRowIcon
              tokens={avatarTokens}
              nft={nft}
              isFailed={isVoid}
              networkImageSource={getNetworkImageSource({ chainId: item.chainId })}
              testIdSuffix={index}
            />
          )
        }
        title={title}
        titleProps={{
          testID: activityListRowTitleTestId(index),
          color: isFailed ? TextColor.ErrorDefault : TextColor.TextDefault,
        }}
        titleEndAccessory={
          isPending ? (
            <Spinner
              color={IconColor.IconAlternative}
              spinnerIconProps={{ size: IconSize.Sm }}
              testID={activityListRowPendingSpinnerTestId(index)}
            />
          ) : undefined
        }
        description={
          isPending ? <PendingSubtitle since={item.timestamp} subtitle={subtitle} index={index} /> : subtitle
        }
        descriptionProps={{ testID: activityListRowSubtitleTestId(index) }}
        value={primaryAmount}
        valueProps={{
          testID: activityListRowPrimaryAmountTestId(index),
          color: isVoid ? TextColor.TextAlternative : amountColor,
          maxFontSizeMultiplier: getFigureScale(primaryAmount, AMOUNT_LINE),
          style: amountStyle,
        }}
        subvalue={secondaryAmount}
        subvalueProps={{ testID: activityListRowSecondaryAmountTestId(index), style: amountStyle }}
      />
      {isUnacknowledged(item) ? (
        <ListItem.Actions>
          <Text variant={TextVariant.BodySm} color={TextColor.WarningDefault}>
            {strings('activity.unanswered')}
          </Text>
        </ListItem.Actions>
      ) : null}
      {isPending ? (
        <ListItem.Actions>
          <PendingActions item={item} place="row" />
        </ListItem.Actions>
      ) : null}
    </ListItem>
  );
});

/** Adds how long the item has been pending. Beside the title there is no room for it on a small phone. */
function PendingSubtitle({ since, subtitle, index }: { since: number; subtitle?: string; index: number }) {
  const isEnlarged = useIsTextEnlarged();
  const waitedMs = useNow(10 * SECOND) - since;
  const wait = waitedMs >= MINUTE ? strings('activity.for_time', { time: formatWait(waitedMs) }) : undefined;
  const text = [subtitle, wait].filter(Boolean).join(' · ');
  return text ? (
    <Text
      variant={TextVariant.BodySm}
      color={TextColor.TextAlternative}
      numberOfLines={isEnlarged ? undefined : 2}
      twClassName="shrink"
      testID={activityListRowSubtitleTestId(index)}
    >
      {text}
    </Text>
  ) : null;
}
