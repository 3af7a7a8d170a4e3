import { Icon, IconColor, IconSize, Text, TextColor, TextVariant, Touchable, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { WhatsHappeningSelectorsIDs as ids } from '../testIds';

const { MODAL, SHEET } = RouteNames;

/** Says that the text is AI-generated. A press explains what that means. */
export function WhatsHappeningAIGeneratedLabel() {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  return (
    <Touchable
      onPress={() => navigate(MODAL.ROOT_MODAL_FLOW, { screen: SHEET.MARKET_INSIGHTS_DISCLAIMER })}
      accessibilityLabel={strings('whats_happening.open_disclaimer')}
      testID={ids.AI_GENERATED_LABEL}
      style={tw('min-h-11 flex-row items-center gap-1 rounded-lg')}
      pressedStyle={tw('opacity-50')}
    >
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="shrink">
        {strings('whats_happening.written_by_ai')}
      </Text>
      <Icon name="Info" size={IconSize.Sm} color={IconColor.IconAlternative} />
    </Touchable>
  );
}
