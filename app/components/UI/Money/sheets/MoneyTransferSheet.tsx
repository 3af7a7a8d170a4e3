import type { BottomSheetRef } from '@nembra/design-system';
import { TransactionType } from '@nembra/transaction-controller';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { useSelector } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { payFromMoneyAccount } from '~/components/UI/MoneyAccount';
import { usePerpsDeposit } from '~/components/UI/Perps';
import { usePredictDeposit } from '~/components/UI/Predict';
import { strings, type TextKey } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectPerpsEnabledFlag } from '~/selectors/featureFlagController/perps';
import { selectPredictEnabledFlag } from '~/selectors/featureFlagController/predict';
import { selectMoneyAccountUpgradeOutcome, selectPrimaryMoneyAccount } from '~/selectors/moneyAccountController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { openInMain } from '~/util/navigation/openInMain';
import { useStartWithdrawal } from '../deposit/useStartWithdrawal';
import { useUpgradeMoneyAccountOnFocus } from '../home/useUpgradeMoneyAccountOnFocus';
import { MoneyTransferSheetTestIds as ids } from '../testIds';
import { type MoneySheetOption, MoneySheetOptionsList } from './MoneySheetOptionsList';

/** The places to which money of the account can be transferred. */
export function MoneyTransferSheet() {
  const { goBack } = useNavigation();
  const sheet = useRef<BottomSheetRef>(null);
  const startWithdrawal = useStartWithdrawal();
  const payInPerps = usePerpsDeposit();
  const { deposit: payInPredictions } = usePredictDeposit();
  const hasPerps = useSelector(selectPerpsEnabledFlag);
  const hasPredictions = useSelector(selectPredictEnabledFlag);
  // These payments need the upgraded account. The upgrade runs while the sheet is open.
  const outcome = useSelector(selectOutcome);
  const isReady = outcome === 'done';
  useUpgradeMoneyAccountOnFocus();
  const mayGetReady = useSelector(selectBasicFunctionalityEnabled) && outcome !== 'impossible';
  const unready = mayGetReady ? 'money.sheets.getting_ready' : 'money.earnings.unavailable';
  const describe = (text: TextKey) => strings(isReady ? text : unready);
  const leaveFor = (next: () => void) => () => sheet.current?.onCloseBottomSheet(next);
  const toWallet = () => void startWithdrawal();
  const toSomebody = () => {
    const { navigation } = NavigationHolder;
    if (navigation) openInMain(navigation, { screen: RouteNames.MONEY.SEND_TO });
  };
  const options: (MoneySheetOption | false)[] = [
    {
      iconName: 'Wallet',
      label: strings('money.sheets.between_accounts'),
      description: strings('money.sheets.between_accounts_text'),
      onPress: leaveFor(toWallet),
      testID: ids.BETWEEN_ACCOUNTS_OPTION,
    },
    hasPerps && {
      iconName: 'Candlestick',
      label: strings('money.sheets.perps'),
      description: describe('money.sheets.perps_text'),
      onPress: leaveFor(() => void payFromMoneyAccount(TransactionType.perpsDeposit, payInPerps)),
      isDisabled: !isReady,
      testID: ids.PERPS_ACCOUNT_OPTION,
    },
    hasPredictions && {
      iconName: 'Predictions',
      label: strings('money.sheets.predictions'),
      description: describe('money.sheets.predictions_text'),
      onPress: leaveFor(() => void payFromMoneyAccount(TransactionType.predictDeposit, payInPredictions)),
      isDisabled: !isReady,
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
  ];
  return (
    <TitledSheet ref={sheet} title={strings('money.sheets.transfer_title')} goBack={goBack} testID={ids.CONTAINER}>
      <MoneySheetOptionsList options={options.filter((option) => option !== false)} />
    </TitledSheet>
  );
}

const selectOutcome = (state: RootState) =>
  selectMoneyAccountUpgradeOutcome(state, selectPrimaryMoneyAccount(state)?.address);
