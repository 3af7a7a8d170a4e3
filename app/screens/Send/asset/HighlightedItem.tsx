import {
  AvatarIcon,
  Button,
  FontWeight,
  type IconName,
  ListItem,
  Spinner,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { View } from 'react-native';

/** An entry of the asset list that is not an asset, such as a hint. */
export type HighlightedEntry = {
  name: string;
  icon: IconName;
  isLoading?: boolean;
  actions?: readonly { buttonLabel: string; onPress(): void; isDisabled?: boolean }[];
  fiat?: string;
  fiat_description?: string;
};

type Props = { item: HighlightedEntry };

export function HighlightedItem({ item }: Props) {
  return (
    <ListItem
      avatar={<HighlightedItemIcon item={item} />}
      title={item.name}
      titleProps={{ numberOfLines: 4 }}
      endAccessory={<HighlightedItemActions item={item} />}
    />
  );
}

function HighlightedItemIcon({ item }: Props) {
  return <AvatarIcon iconName={item.icon} size="lg" />;
}

export function HighlightedItemActions({ item: { name, isLoading, actions = [], fiat, fiat_description } }: Props) {
  const tw = useTailwind();
  if (isLoading) return <Spinner />;
  if (actions.length > 0) {
    const keyed = actions.map((action, index) => ({ ...action, key: `${name}-${action.buttonLabel}-${index}` }));
    return (
      <View style={tw('flex-row gap-2')}>
        {keyed.map(({ key, buttonLabel, onPress, isDisabled }) => (
          <Button key={key} variant="secondary" size="md" isDisabled={isDisabled} onPress={onPress}>
            {buttonLabel}
          </Button>
        ))}
      </View>
    );
  }
  return (
    <View style={tw('items-end')}>
      <Text fontWeight={FontWeight.Medium} numberOfLines={1}>
        {fiat}
      </Text>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} numberOfLines={1}>
        {fiat_description}
      </Text>
    </View>
  );
}
