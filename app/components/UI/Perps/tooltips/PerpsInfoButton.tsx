/*
 * Renders a small info icon that opens the tooltip sheet for one term. The term's key and the
 * optional fee rates travel as route params, from which the sheet and its fee rows read them.
 */
import { ButtonIcon } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import type { ShownFeeRates } from './FeesTooltipContent';
import { type PerpsTooltipKey, TOOLTIP_TEXTS } from './tooltipTexts';

const { MODALS } = RouteNames.PERPS;

/** Opens an explanation of the term next to it. */
export function PerpsInfoButton({ contentKey, fees }: { contentKey: PerpsTooltipKey; fees?: ShownFeeRates }) {
  const { navigate } = useNavigation<NavigationReference>();
  // The title is needed here only for screen readers, since the icon itself has no visible label.
  const term = strings(TOOLTIP_TEXTS[contentKey].title);
  return (
    <ButtonIcon
      iconName="Info"
      size="sm"
      iconProps={{ color: 'icon-alternative' }}
      accessibilityLabel={strings('perps.tooltips.explain', { term })}
      onPress={() => navigate(MODALS.ROOT, { screen: MODALS.TOOLTIP, params: { contentKey, fees } })}
      testID={`perps-info-${contentKey}`}
    />
  );
}
