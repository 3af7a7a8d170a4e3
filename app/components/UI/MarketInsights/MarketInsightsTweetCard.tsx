import type { SourcePost } from '@nembra/ai-digest-controller';
import {
  FontWeight,
  Icon,
  IconColor,
  IconSize,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { formatRelativeTime } from '~/util/formatRelativeTime';
import { getNormalizedHandle } from './getNormalizedHandle';
import { MarketInsightsSelectorsIDs as ids } from './testIds';

type MarketInsightsTweetCardProps = { posts: readonly SourcePost[]; onPress: (url: string) => void };

/** The posts that a report is based on. */
export function MarketInsightsTweetCard({ posts, onPress }: MarketInsightsTweetCardProps) {
  const tw = useTailwind();
  return (
    <View style={tw('rounded-2xl bg-section px-4')}>
      {posts.map(({ url, contentSummary, author, date }, index) => (
        <Touchable
          key={url}
          accessibilityRole="link"
          onPress={() => onPress(url)}
          style={tw(`gap-2 py-4 ${index < posts.length - 1 ? 'border-b border-muted' : ''}`)}
          pressedStyle={{ opacity: 0.7 }}
          testID={ids.POST(index)}
        >
          <View style={tw('flex-row items-start gap-2')}>
            <Text numberOfLines={2} style={tw('flex-1')}>
              {contentSummary}
            </Text>
            <Icon name="Export" size={IconSize.Sm} color={IconColor.IconAlternative} />
          </View>
          <View style={tw('flex-row items-center gap-2')}>
            <View style={tw('h-6 w-6 items-center justify-center rounded-full bg-muted')}>
              <Icon name="X" size={IconSize.Xs} />
            </View>
            <Text
              variant={TextVariant.BodySm}
              fontWeight={FontWeight.Medium}
              color={TextColor.TextAlternative}
              numberOfLines={1}
              style={tw('shrink')}
            >
              {getNormalizedHandle(author)}
            </Text>
            {date === undefined ? null : (
              <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
                {`• ${formatRelativeTime(date, { now: strings('relative_time.now') })}`}
              </Text>
            )}
          </View>
        </Touchable>
      ))}
    </View>
  );
}
