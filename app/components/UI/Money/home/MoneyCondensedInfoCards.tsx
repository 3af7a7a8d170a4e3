import {
  FontWeight,
  Icon,
  IconColor,
  type IconName,
  IconSize,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { View } from 'react-native';
import { strings, type TextKey } from '~/locales/i18n';
import { MoneySectionHeader } from './MoneySectionHeader';

const FACTS: [iconName: IconName, title: TextKey, text: TextKey][] = [
  ['Clock', 'money.info_cards.any_time', 'money.info_cards.any_time_text'],
  ['Key', 'money.info_cards.own_keys', 'money.info_cards.own_keys_text'],
  ['AttachMoney', 'money.info_cards.dollars', 'money.info_cards.dollars_text'],
];

/** Three short facts about the money account. */
export function MoneyCondensedInfoCards() {
  const tw = useTailwind();
  return (
    <View testID="money-condensed-info-cards">
      <MoneySectionHeader title={strings('money.info_cards.title')} />
      <View style={tw('gap-4')}>
        {FACTS.map(([iconName, title, text]) => (
          <View key={title} style={tw('flex-row gap-3')}>
            <Icon name={iconName} size={IconSize.Lg} color={IconColor.IconAlternative} />
            <View style={tw('flex-1')}>
              <Text fontWeight={FontWeight.Medium}>{strings(title)}</Text>
              <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
                {strings(text)}
              </Text>
            </View>
          </View>
        ))}
      </View>
    </View>
  );
}
