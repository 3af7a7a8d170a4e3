import { Icon, IconColor, IconSize, Text, TextColor, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { ConfirmationRowComponentIDs } from '~/screens/Confirmations';

/** Shown instead of a fee that the user does not pay. */
export function PaidByLabel() {
  const tw = useTailwind();
  return (
    <View testID={ConfirmationRowComponentIDs.PAID_BY_NEMBRA} style={tw('flex-row items-center gap-1')}>
      <Icon name="Check" size={IconSize.Sm} color={IconColor.SuccessDefault} />
      <Text color={TextColor.SuccessDefault}>{strings('transactions.paid_by_nembra')}</Text>
    </View>
  );
}
