import type { BottomSheetRef } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { useSelector } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { MONEY_URLS } from '../analytics';
import { selectIsCardLinkedToMoneyAccount } from '../card/selectMoneyCardState';
import { openMoneyHome } from '../navigation';
import { openInAppBrowser } from '../openInAppBrowser';
import { MoneyMoreSheetTestIds as ids } from '../testIds';
import { MoneySheetOptionsList } from './MoneySheetOptionsList';

/** Further actions of the money account. */
export function MoneyMoreSheet() {
  const { goBack } = useNavigation();
  const sheet = useRef<BottomSheetRef>(null);
  const { navigate } = useNavigation<NavigationReference>();
  const isLinked = useSelector(selectIsCardLinkedToMoneyAccount);
  const leaveFor = (next: () => void) => () => sheet.current?.onCloseBottomSheet(next);
  return (
    <TitledSheet ref={sheet} title={strings('money.sheets.more_title')} goBack={goBack} testID={ids.CONTAINER}>
      <MoneySheetOptionsList
        options={[
          {
            iconName: 'Book',
            label: strings('money.sheets.how_it_works'),
            onPress: leaveFor(() => openMoneyHome(RouteNames.MONEY.HOW_IT_WORKS)),
            testID: ids.HOW_IT_WORKS_OPTION,
          },
          {
            iconName: 'Gift',
            label: strings('money.sheets.what_you_get'),
            onPress: leaveFor(() => openInAppBrowser(MONEY_URLS.MONEY_LANDING)),
            testID: ids.WHAT_YOU_GET_OPTION,
          },
          {
            iconName: 'Help',
            label: strings('money.sheets.contact_support'),
            onPress: leaveFor(() => openInAppBrowser(MONEY_URLS.NEMBRA_SUPPORT)),
            testID: ids.CONTACT_SUPPORT_OPTION,
          },
          ...(isLinked
            ? [
                {
                  iconName: 'Card' as const,
                  label: strings('money.sheets.unlink_card'),
                  onPress: leaveFor(() =>
                    navigate(RouteNames.MONEY.MODALS.ROOT, { screen: RouteNames.MONEY.MODALS.UNLINK_CARD_SHEET }),
                  ),
                  testID: ids.UNLINK_CARD_OPTION,
                },
              ]
            : []),
        ]}
      />
    </TitledSheet>
  );
}
