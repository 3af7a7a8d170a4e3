import type { CardTransaction } from '@nembra/card-controller';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { useNavigation } from '@react-navigation/native';
import { memo } from 'react';
import { useSelector } from 'react-redux';
import { useMoneyAccountInfo } from '~/components/UI/MoneyAccount';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { SCREEN_NAMES, useMoneyAnalytics } from '../analytics';
import { CardTransactionRow } from './CardTransactionRow';
import { accountsApiActivityDisplayInfo } from './describe';
import { onchainDisplayInfo } from './describeOnchain';
import type { MoneyActivityEntry } from './entries';
import { MoneyActivityRowView } from './MoneyActivityRowView';
import { useFiatPaymentMethodName } from './useFiatPaymentMethodName';
import { usePaySymbol } from './usePaySymbol';

const { MONEY } = RouteNames;

type MoneyActivityRowProps = {
  entry: MoneyActivityEntry;
  /** The issuer's data about this purchase. */
  enrichment?: CardTransaction;
  screenName: string;
};

/** One activity entry. A press opens its details. */
export const MoneyActivityRow = memo(function MoneyActivityRow({
  entry,
  enrichment,
  screenName,
}: MoneyActivityRowProps) {
  const { navigate } = useNavigation<NavigationReference>();
  const privacyMode = useSelector(selectPrivacyMode);
  if (entry.kind === 'onchain') {
    return <OnchainRow transaction={entry.tx} privacyMode={privacyMode} screenName={screenName} />;
  }
  if (entry.kind === 'cardProvider') {
    return (
      <CardTransactionRow
        transaction={entry.tx}
        privacyMode={privacyMode}
        onPress={(cardTransaction) => navigate(MONEY.CARD_TRANSACTION_DETAILS, { cardTransaction })}
      />
    );
  }
  const { tx: activity } = entry;
  return (
    <MoneyActivityRowView
      id={entry.id}
      display={accountsApiActivityDisplayInfo(activity, enrichment)}
      privacyMode={privacyMode}
      onPress={() => navigate(MONEY.CARD_TRANSACTION_DETAILS, { activity, enrichment })}
    />
  );
});

type OnchainRowProps = { transaction: TransactionMeta; privacyMode: boolean; screenName: string };

function OnchainRow({ transaction, privacyMode, screenName }: OnchainRowProps) {
  const { navigate } = useNavigation<NavigationReference>();
  const address = useMoneyAccountInfo().primaryMoneyAccount?.address;
  const paymentMethod = useFiatPaymentMethodName(transaction);
  const symbol = usePaySymbol(transaction);
  const { trackTransactionSurfaceClicked } = useMoneyAnalytics({ screenName });
  const open = () => {
    trackTransactionSurfaceClicked({ transaction, redirect_target: SCREEN_NAMES.MONEY_ACTIVITY_DETAILS });
    navigate(MONEY.TRANSACTION_DETAILS, { transactionId: transaction.id });
  };
  return (
    <MoneyActivityRowView
      id={transaction.id}
      display={onchainDisplayInfo(transaction, { address, symbol, paymentMethod })}
      privacyMode={privacyMode}
      onPress={open}
    />
  );
}
