import { Screen, Skeleton, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { AccountSelectorSkeleton } from '~/screens/Accounts';
import { type ConfirmationLoaderProps, ConfirmationSelectorsIDs } from '~/screens/Confirmations';
import { useParams } from '~/util/navigation/navUtils';
import { PayWithRowSkeleton } from '../rows/PayWithRow';

/** Shown until the transaction exists. */
export function CustomAmountLoader({ onBack }: ConfirmationLoaderProps) {
  return (
    <Screen onBack={onBack} isScrollable={false} testID={ConfirmationSelectorsIDs.LOADER}>
      <CustomAmountInfoSkeleton />
    </Screen>
  );
}

export function CustomAmountInfoSkeleton() {
  const tw = useTailwind();
  return (
    <View style={tw('grow justify-between pb-6')}>
      <AmountSkeleton />
      <View>
        <PayWithRowSkeleton />
        <DepositKeyboardSkeleton />
      </View>
    </View>
  );
}

/** A placeholder with a choice of accounts. For a card payment, neither the account nor the token is shown. */
export function AdvancedCustomAmountInfoSkeleton() {
  const tw = useTailwind();
  const { autoSelectFiatPayment } = useParams<{ autoSelectFiatPayment?: boolean }>();
  return (
    <View testID="advanced-custom-amount-info-skeleton" style={tw('grow justify-between pb-6')}>
      <AmountSkeleton />
      <View>
        {autoSelectFiatPayment ? null : (
          <>
            <AccountSelectorSkeleton />
            <PayWithRowSkeleton />
          </>
        )}
        <DepositKeyboardSkeleton />
      </View>
    </View>
  );
}

function AmountSkeleton() {
  return (
    <View style={{ gap: 14 }}>
      <CustomAmountSkeleton />
      <PayTokenAmountSkeleton />
    </View>
  );
}

export const CustomAmountSkeleton = () => <Skeleton width={180} height={64} />;
export const PayTokenAmountSkeleton = () => <Skeleton width={160} height={24} />;

const KEY_ROWS = [0, 1, 2, 3];

export function DepositKeyboardSkeleton() {
  const tw = useTailwind();
  return (
    <View style={tw('gap-3 pt-3')}>
      <Skeleton width="100%" height={48} twClassName="rounded-xl" />
      {KEY_ROWS.map((row) => (
        <Skeleton key={row} width="100%" height={44} twClassName="rounded-xl" />
      ))}
      <Skeleton width="100%" height={56} twClassName="rounded-xl" />
    </View>
  );
}
