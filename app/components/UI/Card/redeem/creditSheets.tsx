import { KeyValueRow, Text, TextColor } from '@nembra/design-system';
import { formatTokenQuantity } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { useMask } from '~/hooks/useMask';
import { locale, strings } from '~/locales/i18n';
import { cardQueries } from '../queries/cardQueries';
import {
  CreditBalanceTooltipSheetSelectors as balanceIds,
  CreditRefundTooltipSheetSelectors as refundIds,
} from '../testIds';

/** Explains the parts of a credit. */
export function CreditBalanceTooltipSheet() {
  const { goBack } = useNavigation();
  const { data } = useQuery({ ...cardQueries.credit.walletOptions(), staleTime: Number.POSITIVE_INFINITY });
  const mask = useMask();
  const write = (amount = '0') => `${mask(formatTokenQuantity(amount, locale, 6))} ${data?.currency ?? ''}`;
  return (
    <TitledSheet
      title={strings('card.redeem.balance_info')}
      titleProps={{ testID: balanceIds.TITLE }}
      closeButtonProps={{ testID: balanceIds.CLOSE_BUTTON }}
      testID={balanceIds.CONTAINER}
      goBack={goBack}
    >
      <Text color={TextColor.TextAlternative} testID={balanceIds.DESCRIPTION}>
        {strings('card.redeem.balance_description')}
      </Text>
      <KeyValueRow
        keyLabel={strings('card.redeem.money_account_part')}
        value={write(data?.moneyAccountAmount)}
        testID={balanceIds.MONEY_ACCOUNT_AMOUNT}
      />
      <KeyValueRow
        keyLabel={strings('card.redeem.refund_part')}
        value={write(data?.refundAmount)}
        testID={balanceIds.REFUND_AMOUNT}
      />
    </TitledSheet>
  );
}

/** Explains where a credit comes from. */
export function CreditRefundTooltipSheet() {
  const { goBack } = useNavigation();
  return (
    <TitledSheet
      title={strings('card.redeem.refund_info')}
      titleProps={{ testID: refundIds.TITLE }}
      closeButtonProps={{ testID: refundIds.CLOSE_BUTTON }}
      testID={refundIds.CONTAINER}
      goBack={goBack}
    >
      <Text color={TextColor.TextAlternative} testID={refundIds.DESCRIPTION}>
        {strings('card.redeem.refund_description')}
      </Text>
    </TitledSheet>
  );
}
