/*
 * Offers two pressable links to a trader, one with the picture alone and one with a line of text
 * and an arrow. Both leave navigation to the caller's onPress and render nothing when the position
 * has no trader.
 */
import { Icon, IconColor, IconSize, Text, TextColor, Touchable, useTailwind } from '@nembra/design-system';
import { nameOfTrader, type Position } from '@nembra/social-controllers';
import { TraderAvatar } from '~/components/UI/TradingSignals';
import { strings } from '~/locales/i18n';

type Props = { trader: Position['trader']; onPress: () => void; testID?: string };

/** Only the trader's picture, for use where the name is shown below. */
export function TraderPictureLink({ trader, onPress, testID }: Props) {
  const tw = useTailwind();
  // The hook above has to stay before this return, because React needs the same hooks on each
  // render, with or without a trader.
  if (!trader) return null;
  // The picture has no visible text, so the name doubles as the accessibility label for screen
  // readers.
  const name = nameOfTrader(trader);
  return (
    <Touchable
      onPress={onPress}
      accessibilityLabel={name}
      drawnSize={32}
      style={tw('self-start rounded-full')}
      testID={testID}
    >
      <TraderAvatar address={trader.address} name={name} imageUrl={trader.imageUrl} size="md" />
    </Touchable>
  );
}

/** The trader who holds the position, with a link to their profile. */
export function TraderLink({ trader, onPress, testID }: Props) {
  const tw = useTailwind();
  if (!trader) return null;
  return (
    <Touchable
      onPress={onPress}
      drawnSize={24}
      style={[tw('flex-row items-center gap-1 self-start'), { maxWidth: '100%' }]}
      testID={testID}
    >
      <Text color={TextColor.TextAlternative} numberOfLines={1} twClassName="shrink">
        {strings('social_leaderboard.trader_position.by', { name: nameOfTrader(trader) })}
      </Text>
      <Icon name="ArrowRight" size={IconSize.Sm} color={IconColor.IconAlternative} />
    </Touchable>
  );
}
