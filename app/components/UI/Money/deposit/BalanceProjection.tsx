/*
 * Renders one row with the yearly earnings projected for an entered amount, or nothing while the
 * rate is undefined or the amount is not positive. The rate comes from useVaultApy and goes with
 * the amount into calculateProjectedEarnings, whose result is formatted as dollars. Pressing the
 * info button reports the tooltip first and then opens the sheet that explains it.
 */
import { ButtonIcon, IconColor, IconSize, KeyValueRow, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { BigNumber } from 'bignumber.js';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { moneyFormatUsd } from '~/util/money';
import { COMPONENT_NAMES, MONEY_TOOLTIP_NAMES, MONEY_TOOLTIP_TYPES, useMoneyAnalytics } from '../analytics';
import { calculateProjectedEarnings } from '../onboarding/calculateProjectedEarnings';
import { useVaultApy } from '../queries/useVaultApy';

const { MODAL, MONEY } = RouteNames;

/** What a deposit would earn in a year, in dollars. */
export function BalanceProjection({ amount }: { amount: number }) {
  const { navigate } = useNavigation<NavigationReference>();
  const { apy } = useVaultApy();
  const { trackTooltipClicked } = useMoneyAnalytics({ componentName: COMPONENT_NAMES.MONEY_BALANCE_PROJECTION });
  // The negated comparison also catches NaN, which arrives when the typed text does not parse as a
  // number; `amount <= 0` would let it through. A rate of 0 still shows the row, because just
  // undefined hides it.
  if (apy === undefined || !(amount > 0)) return null;
  const explain = () => {
    trackTooltipClicked({
      tooltip_name: MONEY_TOOLTIP_NAMES.EARN_ON_YOUR_CRYPTO,
      tooltip_type: MONEY_TOOLTIP_TYPES.INFO,
      component_name: COMPONENT_NAMES.MONEY_BALANCE_PROJECTION,
    });
    navigate(MODAL.ROOT_MODAL_FLOW, { screen: MONEY.MODALS.EARN_CRYPTO_INFO_SHEET, params: { variant: 'deposit' } });
  };
  return (
    <KeyValueRow
      keyLabel={strings('money.projection.in_a_year')}
      keyEndAccessory={
        <ButtonIcon
          iconName="Info"
          size="sm"
          iconProps={{ size: IconSize.Md, color: IconColor.IconAlternative }}
          accessibilityLabel={strings('money.projection.about')}
          onPress={explain}
        />
      }
      value={`+${moneyFormatUsd(new BigNumber(calculateProjectedEarnings(amount, apy)))}`}
      valueTextProps={{ color: TextColor.SuccessDefault }}
    />
  );
}
