/*
 * Draws the rows that the short and the full leaderboard share: entries, the separator before a
 * distant group of neighbours, and the loading skeleton. LeaderboardItemRow chooses between entry
 * and separator by the item's kind. The rows do not know which campaign they belong to; the
 * caller's formatValue turns the raw value into text, while its sign decides the colour.
 */
import {
  FontFamily,
  FontWeight,
  Icon,
  IconColor,
  SelectableRow,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import { memo } from 'react';
import { View } from 'react-native';
import { useMask } from '~/hooks/useMask';
import { strings } from '~/locales/i18n';
import type { LeaderboardEntry, LeaderboardItem } from './arrangeEntries';
import { PendingTag } from './tags';
import { CAMPAIGN_LEADERBOARD_SHARED_TEST_IDS as ids } from './testIds';

/** The placeholder for a leaderboard that is loading. */
export function CampaignLeaderboardSkeleton({ skeletonRowCount = 10 }: { skeletonRowCount?: number }) {
  // The short section asks for 3 rows, the number of leading entries it shows, while the full list
  // keeps the default of 10.
  const tw = useTailwind();
  return (
    <View testID={ids.LOADING} style={tw('overflow-hidden rounded-xl')}>
      {Array.from({ length: skeletonRowCount }, (_, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the placeholders are all alike
        <View key={index} style={tw('min-h-12 flex-row items-center justify-between')}>
          <View style={tw('flex-row items-center gap-5')}>
            <Skeleton height={18} width={20} />
            <Skeleton height={18} width={96} />
          </View>
          <Skeleton height={18} width={64} />
        </View>
      ))}
    </View>
  );
}

/**
 * Stands for the ranks skipped between the top and the member's neighbours. It is purely visual,
 * so it is hidden from accessibility tools.
 */
export function CampaignLeaderboardNeighborSeparator() {
  const tw = useTailwind();
  // One element is enough for both sides of the dots, since React elements are immutable and may
  // be rendered more than once.
  const line = <View style={tw('h-px flex-1 bg-muted')} />;
  return (
    <View testID={ids.NEIGHBOR_SEPARATOR} style={tw('min-h-8 flex-row items-center gap-5')} aria-hidden>
      {line}
      <Text variant={TextVariant.BodyXs} color={TextColor.TextAlternative}>
        •••
      </Text>
      {line}
    </View>
  );
}

type EntryRowProps = { entry: LeaderboardEntry; isOwn: boolean; formatValue(value: number): string };

/** Shows a participant: the rank, the referral code that identifies them, and the value that the rank is based on. */
export const CampaignLeaderboardEntryRow = memo(function CampaignLeaderboardEntryRow({
  entry: { rank, referralCode, value, isQualified, hasCrown },
  isOwn,
  formatValue,
}: EntryRowProps) {
  const tw = useTailwind();
  const mask = useMask();
  // With enlarged text the figure moves from the end of the row into the wrapping group beside the
  // code, where it can drop to a new line and not squeeze the code.
  const isEnlarged = useIsTextEnlarged();
  // The check for a dollar sign below works on this formatted text, because the row is not told
  // whether the value is an amount or a rate. A formatter that writes amounts without the sign
  // would leave them unmasked.
  const text = formatValue(value);
  // The colour follows the raw number: 0.05 is shown as a gain, -0.05 as a loss, and exactly 0 in
  // the neutral colour.
  const color = value > 0 ? TextColor.SuccessDefault : value < 0 ? TextColor.ErrorDefault : TextColor.TextAlternative;
  const figure = (
    <Text fontWeight={FontWeight.Medium} color={color}>
      {/* Privacy mode hides amounts, but not a rate of return. */}
      {isOwn && text.includes('$') ? mask(text) : text}
    </Text>
  );
  // The selected state only highlights the member's own row, as the row cannot be pressed. Other
  // rows pass undefined, not false, which leaves the state unset.
  return (
    <SelectableRow isInteractive={false} isSelected={isOwn || undefined} testID={ids.ENTRY_ROW}>
      <View style={tw('min-h-12 flex-row items-center gap-2')}>
        <Text
          color={isOwn ? TextColor.TextDefault : TextColor.TextAlternative}
          fontWeight={isOwn ? FontWeight.Medium : FontWeight.Regular}
          style={tw('min-w-8')}
        >
          {rank}
        </Text>
        <View style={tw('flex-1 flex-row flex-wrap items-center gap-2')}>
          {isOwn ? <Text fontWeight={FontWeight.Medium}>{strings('rewards.campaign_leaderboard.you')}</Text> : null}
          <Text
            fontFamily={FontFamily.Mono}
            numberOfLines={1}
            // The code identifies the participant, and larger text would cut it off.
            maxFontSizeMultiplier={1.4}
            variant={isOwn ? TextVariant.BodySm : TextVariant.BodyMd}
            color={isOwn ? TextColor.TextAlternative : TextColor.TextDefault}
          >
            {referralCode}
          </Text>
          {hasCrown ? (
            <View accessible accessibilityLabel={strings('rewards.campaign_leaderboard.crown')}>
              <Icon name="Trophy" size="sm" color={IconColor.WarningDefault} />
            </View>
          ) : null}
          {isQualified ? null : <PendingTag testID={ids.PENDING_TAG} />}
          {isEnlarged ? figure : null}
        </View>
        {isEnlarged ? null : figure}
      </View>
    </SelectableRow>
  );
});

/**
 * Checking the kind first narrows the union, so entry and isOwn are read only from items that have
 * them.
 */
export const LeaderboardItemRow = ({
  item,
  formatValue,
}: {
  item: LeaderboardItem;
  formatValue(value: number): string;
}) =>
  item.kind === 'separator' ? (
    <CampaignLeaderboardNeighborSeparator />
  ) : (
    <CampaignLeaderboardEntryRow entry={item.entry} isOwn={item.isOwn} formatValue={formatValue} />
  );
