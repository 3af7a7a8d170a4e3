import { AvatarIcon } from '@nembra/design-system';
import { useSelector } from 'react-redux';
import { KUSD_DECIMALS } from '~/constants/kusd';
import { strings } from '~/locales/i18n';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { formatUsd } from '~/util/amounts';
import { fromDollarUnits } from '../amount/amounts';
import { usePayWithSheet } from '../payWith/PayWithSheetContext';
import type { PayWithSectionConfig } from '../payWith/types';
import { MONEY_ACCOUNT_SECTION, useIsMoneyAccountChosen, useMoneyAccountPayment } from './useMoneyAccountPayment';

/** The money account, as an option for paying or receiving perps and prediction funds. */
export function usePayWithMoneyAccountSection(): PayWithSectionConfig | null {
  const { choose, isOffered, units } = useMoneyAccountPayment();
  const isSelected = useIsMoneyAccountChosen();
  const isPrivate = useSelector(selectPrivacyMode);
  const { close } = usePayWithSheet();
  if (!isOffered) return null;
  return {
    id: MONEY_ACCOUNT_SECTION,
    rows: [
      {
        id: MONEY_ACCOUNT_SECTION,
        avatar: <AvatarIcon iconName="Kusd" size="lg" />,
        title: strings('pay.money_account'),
        value: units === undefined || isPrivate ? undefined : formatUsd(fromDollarUnits(units, KUSD_DECIMALS)),
        isSelected,
        onPress: () => close(choose),
      },
    ],
  };
}
