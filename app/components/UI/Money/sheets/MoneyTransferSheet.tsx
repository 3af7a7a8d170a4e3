import type { BottomSheetRef } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { openInMain } from '~/util/navigation/openInMain';
import { useStartWithdrawal } from '../deposit/useStartWithdrawal';
import { MoneyTransferSheetTestIds as ids } from '../testIds';
import { MoneySheetOptionsList } from './MoneySheetOptionsList';

/** Where money of the account can go. */
export function MoneyTransferSheet() {
  const { goBack } = useNavigation();
  const sheet = useRef<BottomSheetRef>(null);
  const startWithdrawal = useStartWithdrawal();
  const leaveFor = (next: () => void) => () => sheet.current?.onCloseBottomSheet(next);
  const toWallet = () => void startWithdrawal();
  const toSomebody = () => {
    const { navigation } = NavigationHolder;
    if (navigation) openInMain(navigation, { screen: RouteNames.MONEY.SEND_TO });
  };
  return (
    <TitledSheet ref={sheet} title={strings('money.sheets.transfer_title')} goBack={goBack} testID={ids.CONTAINER}>
      <MoneySheetOptionsList
        options={[
          {
            iconName: 'Wallet',
            label: strings('money.sheets.between_accounts'),
            description: strings('money.sheets.between_accounts_text'),
            onPress: leaveFor(toWallet),
            testID: ids.BETWEEN_ACCOUNTS_OPTION,
          },
          {
            iconName: 'Candlestick',
            label: strings('money.sheets.perps'),
            description: strings('money.sheets.perps_text'),
            isComingSoon: true,
            testID: ids.PERPS_ACCOUNT_OPTION,
          },
          {
            iconName: 'Predictions',
            label: strings('money.sheets.predictions'),
            description: strings('money.sheets.predictions_text'),
            isComingSoon: true,
            testID: ids.PREDICTIONS_ACCOUNT_OPTION,
          },
          {
            iconName: 'Send',
            label: strings('money.sheets.send_external'),
            description: strings('money.sheets.send_external_text'),
            onPress: leaveFor(toSomebody),
            testID: ids.SEND_EXTERNAL_ROW,
          },
          {
            iconName: 'Bank',
            label: strings('money.sheets.to_bank'),
            description: strings('money.sheets.to_bank_text'),
            isComingSoon: true,
            testID: ids.WITHDRAW_TO_BANK_ROW,
          },
        ]}
      />
    </TitledSheet>
  );
}
