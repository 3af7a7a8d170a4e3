/*
 * Lists the ways to add money and starts the one that is chosen. Selectors and hooks decide which
 * options appear, and if none can be acted on, a text and the option to receive tokens take their
 * place. The deposit options share one path: the click is reported, the sheet closes, and only
 * then does the deposit start.
 */
import { type BottomSheetRef, Text, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { BigNumber } from 'bignumber.js';
import { useRef } from 'react';
import { useSelector } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import type { MoneyDepositOptions } from '~/components/UI/MoneyAccount';
import { KUSD_CONVERSION_DEFAULT_CHAIN_ID, KUSD_TOKEN_ADDRESS_BY_CHAIN } from '~/constants/kusd';
import { ReduxService } from '~/core/redux/ReduxService';
import { useMask } from '~/hooks/useMask';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { openReceive } from '~/screens/Accounts';
import { selectKusdHoldings } from '~/selectors/kusd';
import { selectHasAnyNonZeroTokenBalance } from '~/selectors/tokenBalancesController';
import { writeKusd } from '../activity/describe';
import { BOTTOM_SHEET_NAMES, COMPONENT_NAMES, SCREEN_NAMES, useMoneyAnalytics } from '../analytics';
import { useCanDepositFiat, useHasActionableAddMoneyOptions } from '../deposit/addMoneyOptions';
import { useStartDeposit } from '../deposit/useStartDeposit';
import { MoneyAddMoneySheetTestIds as ids } from '../testIds';
import { findKusdSource } from './findKusdSource';
import { type MoneySheetOption, MoneySheetOptionsList } from './MoneySheetOptionsList';
import { rejectPendingTransactions } from './rejectPendingTransactions';

/** The ways to add money that are available to the user. */
export function MoneyAddMoneySheet() {
  const { goBack } = useNavigation();
  const sheet = useRef<BottomSheetRef>(null);
  const { trackSurfaceClicked } = useMoneyAnalytics({ bottomSheetName: BOTTOM_SHEET_NAMES.ADD_MONEY_SHEET });
  const startDeposit = useStartDeposit();
  const hasTokens = useSelector(selectHasAnyNonZeroTokenBalance);
  const canDepositFiat = useCanDepositFiat();
  const hasOptions = useHasActionableAddMoneyOptions();
  const kusd = useSelector(selectKusdHoldings);

  // The deposit starts in the callback of the closing sheet, so it doesn't open while the sheet is
  // still there. Pending transactions are rejected before `startDeposit`, so that the rejection
  // concerns what was already waiting and not the deposit that is about to begin.
  const deposit = (component_name: string, options?: MoneyDepositOptions) => {
    trackSurfaceClicked({ component_name, redirect_target: SCREEN_NAMES.MONEY_DEPOSIT });
    sheet.current?.onCloseBottomSheet(() => {
      rejectPendingTransactions();
      void startDeposit(options);
    });
  };
  const moveKusd = () => {
    const component = COMPONENT_NAMES.MONEY_ADD_MONEY_SHEET_MOVE_KUSD;
    if (kusd.length === 0) return deposit(component, { autoSelectFiatPayment: true, intent: 'card' });
    // Balances are keyed by chain id, and the default conversion chain is preferred unless another
    // one holds strictly more. For example, 5 on both chains picks the default, while 5.000001
    // elsewhere picks the other chain.
    const chainId = findKusdSource(
      Object.fromEntries(kusd.map((one) => [one.chainId, one.balance])),
      KUSD_CONVERSION_DEFAULT_CHAIN_ID,
    );
    // Without a known token address for the chain, the spread adds nothing: the deposit still has
    // the intent 'addKusd' but starts without a preselected token.
    const address = KUSD_TOKEN_ADDRESS_BY_CHAIN[chainId];
    deposit(component, { intent: 'addKusd', ...(address && { preferredPaymentToken: { address, chainId } }) });
  };
  const mask = useMask();
  // The total covers the holdings on every chain. The leading 0 gives an empty list the sum 0,
  // where `BigNumber.sum` without arguments would give NaN.
  const held = BigNumber.sum(0, ...kusd.map(({ balance }) => balance));

  // Options that don't apply are `false` and are filtered out before the list is rendered, so the
  // order here is the order in which the rest are passed on.
  const options: (MoneySheetOption | false)[] = [
    kusd.length > 0 && {
      iconName: 'Kusd',
      label: strings('money.sheets.move_kusd'),
      description: strings('money.sheets.move_kusd_text', { amount: mask(writeKusd(held, '')) }),
      onPress: moveKusd,
      testID: ids.MOVE_KUSD_OPTION,
    },
    hasTokens && {
      iconName: 'Wallet',
      label: strings('money.sheets.crypto'),
      description: strings('money.sheets.crypto_text'),
      onPress: () => deposit(COMPONENT_NAMES.MONEY_ADD_MONEY_SHEET_CRYPTO),
      testID: ids.CRYPTO_OPTION,
    },
    canDepositFiat && {
      iconName: 'Card',
      label: strings('money.sheets.bank_card'),
      description: strings('money.sheets.bank_card_text'),
      // Both fields are needed to tell this deposit from the crypto one, which passes no options
      // at all.
      onPress: () =>
        deposit(COMPONENT_NAMES.MONEY_ADD_MONEY_SHEET_CARD, { autoSelectFiatPayment: true, intent: 'card' }),
      testID: ids.CARD_OPTION,
    },
    !hasOptions && {
      iconName: 'QrCode',
      label: strings('money.sheets.receive'),
      description: strings('money.sheets.receive_text'),
      onPress: () =>
        sheet.current?.onCloseBottomSheet(() => {
          // Navigation and state are read after the sheet has closed, not when it was rendered, so
          // receiving works with the accounts of that moment. Without a navigation object nothing
          // opens.
          const { navigation } = NavigationHolder;
          if (navigation) openReceive(navigation.navigate, ReduxService.store.getState());
        }),
      testID: ids.RECEIVE_OPTION,
    },
  ];
  return (
    <TitledSheet ref={sheet} title={strings('money.sheets.add_title')} goBack={goBack} testID={ids.CONTAINER}>
      {hasOptions ? null : (
        <Text color={TextColor.TextAlternative} testID={ids.NO_OPTIONS}>
          {strings('money.sheets.no_options')}
        </Text>
      )}
      <MoneySheetOptionsList options={options.filter((option) => option !== false)} />
    </TitledSheet>
  );
}
