import { AvatarIcon, FontWeight, Skeleton, Text, TextColor, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { TokenAvatar } from '~/components/UI/Tokens';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { useConfirmationContext } from '~/screens/Confirmations';
import { selectNetworkConfigurationByChainId } from '~/selectors/networkController';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import type { RootState } from '~/store/types';
import { formatUsd } from '~/util/amounts';
import { toTypedUsd } from '../amount/amounts';
import { FiatMethodAvatar } from '../fiat/FiatMethodAvatar';
import { useFiatPaymentChoice } from '../fiat/useFiatPaymentChoice';
import { useIsMoneyAccountChosen } from '../moneyAccount/useMoneyAccountPayment';
import { useTransactionPayToken } from '../state/payData';
import { useTransactionPayWithdraw } from '../state/payState';
import { TransactionPayComponentIDs } from '../testIds';
import { usePayTokensStatus } from '../tokens/usePayTokensStatus';
import { useTransactionPayAvailableTokens } from '../tokens/useTransactionPayAvailableTokens';
import { PayWithRowLayout } from './PayWithRowLayout';

/** The token that pays, or in which a withdrawal is received. A press opens the choice. */
export function PayWithRowInteractive() {
  const { navigate } = useNavigation<NavigationReference>();
  const { isAnswering } = useConfirmationContext();
  const { payToken } = useTransactionPayToken();
  const { hasTokens } = useTransactionPayAvailableTokens();
  const isReading = usePayTokensStatus() === 'reading';
  const { isWithdraw, canSelectWithdrawToken } = useTransactionPayWithdraw();
  const { selectedMethod } = useFiatPaymentChoice();
  const isMoneyAccount = useIsMoneyAccountChosen();
  const isPrivate = useSelector(selectPrivacyMode);
  const network = useSelector((state: RootState) =>
    payToken ? selectNetworkConfigurationByChainId(state, payToken.chainId)?.name : undefined,
  );
  const label = strings(isWithdraw ? 'pay.receive_as' : 'pay.pay_with');
  const hasChoice = (!isWithdraw || canSelectWithdrawToken) && !isAnswering;
  const onPress = hasChoice ? () => navigate(RouteNames.CONFIRMATION_PAY_WITH_BOTTOM_SHEET) : undefined;

  if (selectedMethod) {
    return (
      <PayWithRowLayout
        avatar={<FiatMethodAvatar method={selectedMethod} />}
        label={label}
        showArrow={hasChoice}
        onPress={onPress}
      >
        <PayWithText>{selectedMethod.name ?? selectedMethod.id}</PayWithText>
      </PayWithRowLayout>
    );
  }
  if (!payToken) {
    return hasTokens || isReading ? (
      <PayWithRowSkeleton />
    ) : (
      <PayWithRowEmpty label={label} hasFrom={hasChoice} onPress={onPress} />
    );
  }
  const { address, balanceUsd, chainId, symbol } = payToken;
  const token = network ? strings('pay.token_on_network', { symbol, network }) : symbol;
  const value = isMoneyAccount ? strings('pay.money_account') : token;
  const balance = isWithdraw || isPrivate ? undefined : formatUsd(toTypedUsd(balanceUsd));
  return (
    <PayWithRowLayout
      avatar={
        isMoneyAccount ? (
          <AvatarIcon iconName="Kusd" size="lg" />
        ) : (
          <TokenAvatar address={address} chainId={chainId} name={symbol} />
        )
      }
      label={label}
      accessibilityLabel={[label, value, balance && strings('pay.balance'), balance].filter(Boolean).join(', ')}
      detailLabel={balance && strings('pay.balance')}
      detail={balance}
      showArrow={hasChoice}
      onPress={onPress}
    >
      <PayWithText>{value}</PayWithText>
    </PayWithRowLayout>
  );
}

type EmptyRowProps = { label: string; disabled?: boolean; hasFrom?: boolean; onPress?: () => void };

/** Shown while nothing is selected. */
export function PayWithRowEmpty({ label, disabled, hasFrom, onPress }: EmptyRowProps) {
  return (
    <PayWithRowLayout
      avatar={<AvatarIcon iconName="Wallet" size="lg" />}
      label={label}
      disabled={disabled}
      showArrow={hasFrom}
      onPress={onPress}
    >
      <PayWithText color={TextColor.TextAlternative}>{strings('confirm.label.select_payment_method')}</PayWithText>
    </PayWithRowLayout>
  );
}

export function PayWithText({ children, color }: { children: string; color?: TextColor }) {
  return (
    <Text
      fontWeight={FontWeight.Medium}
      color={color}
      numberOfLines={2}
      testID={TransactionPayComponentIDs.PAY_WITH_SYMBOL}
      style={SHRINK}
    >
      {children}
    </Text>
  );
}

const SHRINK = { flexShrink: 1 };

export function PayWithRowSkeleton() {
  const tw = useTailwind();
  return (
    <View testID="pay-with-row-skeleton" style={tw('min-h-18 flex-row items-center justify-between')}>
      <Skeleton width={60} height={18} />
      <View style={tw('flex-row items-center gap-2')}>
        <Skeleton width={32} height={32} twClassName="rounded-full" />
        <Skeleton width={120} height={18} />
      </View>
    </View>
  );
}
