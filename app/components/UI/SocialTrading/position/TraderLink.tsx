import {
  type AvatarBaseSize,
  FontWeight,
  Icon,
  IconColor,
  IconSize,
  Text,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import type { Position } from '@nembra/social-controllers';
import { TraderAvatar } from '~/components/UI/TradingSignals';

type Props = { trader: Position['trader']; size: AvatarBaseSize; onPress: () => void; testID?: string };

/** Whose position it is, and the way to them. */
export function TraderLink({ trader, size, onPress, testID }: Props) {
  const tw = useTailwind();
  if (!trader) return null;
  const name = trader.username || trader.address;
  return (
    <Touchable onPress={onPress} drawnSize={32} style={tw('flex-row items-center gap-2 self-start')} testID={testID}>
      <TraderAvatar address={trader.address} name={name} imageUrl={trader.imageUrl} size={size} />
      <Text fontWeight={FontWeight.Medium} numberOfLines={1} twClassName="shrink">
        {name}
      </Text>
      <Icon name="ArrowRight" size={IconSize.Sm} color={IconColor.IconAlternative} />
    </Touchable>
  );
}
