import { ButtonIcon, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { SendReviewSelectorsIDs as ids } from '../testIds';

type PageNavigationProps = {
  alerts: readonly { key: string }[];
  selectedIndex: number;
  onBack(): void;
  onForward(): void;
};

/**
 * Arrows for paging through several alerts. A missing arrow leaves its space empty, so that the other one does not
 * move.
 */
export function PageNavigation({ alerts, selectedIndex, onBack, onForward }: PageNavigationProps) {
  const tw = useTailwind();
  if (alerts.length <= 1) return null;
  const slot = tw('h-11 w-11 items-center justify-center');
  return (
    <View style={tw('w-full flex-row items-center justify-between')}>
      <View style={slot}>
        {selectedIndex > 0 ? (
          <ButtonIcon
            iconName="ArrowLeft"
            accessibilityLabel={strings('send.alert_navigation_previous')}
            testID={ids.NAV_BACK}
            onPress={onBack}
          />
        ) : null}
      </View>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {strings('send.alert.page', { page: selectedIndex + 1, pages: alerts.length })}
      </Text>
      <View style={slot}>
        {selectedIndex < alerts.length - 1 ? (
          <ButtonIcon
            iconName="ArrowRight"
            accessibilityLabel={strings('send.alert_navigation_next')}
            testID={ids.NAV_FORWARD}
            onPress={onForward}
          />
        ) : null}
      </View>
    </View>
  );
}
