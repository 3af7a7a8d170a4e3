/*
 * Shows an account with its balance in a card, which can be pressed only if `onPress` is given.
 */
import type { StyleProp, ViewStyle } from 'react-native';
import { AccountBase, type AccountBaseProps } from '../AccountBase';
import { Card } from '../Card';

export const ACCOUNT_BALANCE_TEST_ID = 'account-balance';

/**
 * Both value props are omitted because they are built here: a balance of "1.5" and a currency of
 * "ETH" become the value "1.5 ETH".
 */
type AccountBalanceProps = Omit<AccountBaseProps, 'value' | 'valueLabel'> & {
  balanceLabel: string;
  /** Formatted, without its symbol. */
  balance: string;
  nativeCurrency: string;
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
};

export function AccountBalance({
  balanceLabel,
  balance,
  nativeCurrency,
  onPress,
  style,
  ...account
}: AccountBalanceProps) {
  return (
    <Card testID={ACCOUNT_BALANCE_TEST_ID} onPress={onPress} style={[{ paddingVertical: 0 }, style]}>
      <AccountBase {...account} value={`${balance} ${nativeCurrency}`} valueLabel={balanceLabel} />
    </Card>
  );
}
