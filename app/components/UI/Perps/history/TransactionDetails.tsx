import {
  Button,
  KeyValueRow,
  Screen,
  SectionDivider,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { getPerpsDisplaySymbol, PERPS_EVENT_VALUE } from '@nembra/perps-controller';
import { useNavigation } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { trackBlockExplorerLinkClicked } from '~/core/Analytics';
import { useMask } from '~/hooks/useMask';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { createWebviewNavDetails } from '~/screens/WebPage';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { useAnalytics } from '~/util/analytics';
import { useParams } from '~/util/navigation/navUtils';
import { formatOrderCardDate, formatPerpsFiat, formatPerpsPrice, formatPnl } from '~/util/perps';
import { describeCoins, describeOrderSize } from '../orders/describeCoins';
import { PerpsAssetLogo } from '../parts/PerpsAssetLogo';
import { PerpsTransactionsSelectorsIDs as ids } from '../testIds';
import type { PerpsTransactionParams } from './navigateToPerpsTransactionDetails';
import { describeOrderStatus } from './PerpsTransactionItem';
import { usePerpsBlockExplorerUrl } from './usePerpsBlockExplorerUrl';

const { PERPS } = RouteNames;

/** The market's symbol and the main amount of the page. */
function PerpsTransactionDetailAssetHero({ symbol, amount }: { symbol: string; amount: string }) {
  const tw = useTailwind();
  const mask = useMask();
  return (
    <View style={tw('items-center gap-3 pb-6')}>
      <PerpsAssetLogo symbol={symbol} size={48} />
      <Text variant={TextVariant.HeadingLg}>{mask(amount)}</Text>
    </View>
  );
}

/** Returns a function that opens the transaction's market. */
function useTradeAgain(symbol: string): () => void {
  const { navigate } = useNavigation<NavigationReference>();
  const params = { market: { symbol, name: symbol }, source: PERPS_EVENT_VALUE.SOURCE.TRADE_DETAILS };
  // The perps screens may already be open below this page, so it returns to them.
  return () => navigate(PERPS.ROOT, { screen: PERPS.MARKET_DETAILS, params }, { pop: true });
}

function DetailsScreen({ children, amount }: { children: ReactNode; amount: string }) {
  const tw = useTailwind();
  const navigation = useNavigation<NavigationReference & { goBack(): void }>();
  const { transaction } = useParams<PerpsTransactionParams>();
  const tradeAgain = useTradeAgain(transaction.asset);
  const { trackEvent, createEventBuilder } = useAnalytics();
  const url = usePerpsBlockExplorerUrl().getExplorerUrl();
  const text = strings('perps.transactions.view_on_explorer');
  const openExplorer = () => {
    if (!url) return;
    trackBlockExplorerLinkClicked(trackEvent, createEventBuilder, { location: 'perps_transaction_details', text, url });
    navigation.navigate(...createWebviewNavDetails({ url }));
  };
  return (
    <Screen
      title={transaction.title}
      onBack={() => navigation.goBack()}
      testID={ids.DETAILS}
      footer={
        <View style={tw('gap-3')}>
          {transaction.type === 'funding' ? null : (
            <Button isFullWidth onPress={tradeAgain} testID={ids.TRADE_AGAIN}>
              {strings('perps.transactions.trade_again')}
            </Button>
          )}
          {url ? (
            <Button isFullWidth variant="secondary" endIconName="Export" onPress={openExplorer}>
              {text}
            </Button>
          ) : null}
        </View>
      }
    >
      <PerpsTransactionDetailAssetHero symbol={transaction.asset} amount={amount} />
      <SectionDivider />
      <KeyValueRow
        keyLabel={strings('perps.transactions.details.date')}
        value={formatOrderCardDate(transaction.timestamp)}
      />
      {children}
    </Screen>
  );
}

/** The details of a trade: size, price and result. */
export function PerpsPositionTransactionView() {
  const { transaction } = useParams<PerpsTransactionParams>();
  const { fill, asset } = transaction;
  const mask = useMask();
  const isHidden = useSelector(selectPrivacyMode);
  if (!fill) return null;
  const pnl = Number(fill.pnl);
  return (
    <DetailsScreen amount={describeCoins(fill.size, asset)}>
      <KeyValueRow keyLabel={strings('perps.transactions.details.price')} value={formatPerpsPrice(fill.price)} />
      {fill.pnl === undefined ? null : (
        <KeyValueRow
          keyLabel={strings('perps.transactions.details.pnl')}
          value={mask(formatPnl(pnl))}
          valueTextProps={{ color: isHidden ? undefined : pnl < 0 ? TextColor.ErrorDefault : TextColor.SuccessDefault }}
        />
      )}
      <KeyValueRow keyLabel={strings('perps.transactions.details.fee')} value={mask(formatPerpsFiat(fill.fee))} />
    </DetailsScreen>
  );
}

/** The details of an order and its status. */
export function PerpsOrderTransactionView() {
  const { transaction } = useParams<PerpsTransactionParams>();
  const { order, asset } = transaction;
  const mask = useMask();
  if (!order) return null;
  const { filled, price, size, text } = order;
  return (
    <DetailsScreen amount={describeOrderSize(size, asset)}>
      <KeyValueRow
        keyLabel={strings('perps.transactions.details.status')}
        value={describeOrderStatus(text) || strings('perps.transactions.details.open')}
      />
      <KeyValueRow keyLabel={strings('perps.transactions.details.filled')} value={mask(describeCoins(filled, asset))} />
      {price ? (
        <KeyValueRow keyLabel={strings('perps.transactions.details.price')} value={formatPerpsPrice(price)} />
      ) : null}
    </DetailsScreen>
  );
}

/** A funding payment, paid to or by traders on the other side. */
export function PerpsFundingTransactionView() {
  const { transaction } = useParams<PerpsTransactionParams>();
  const { fundingAmount, asset } = transaction;
  if (!fundingAmount) return null;
  return (
    <DetailsScreen amount={fundingAmount.fee}>
      <KeyValueRow keyLabel={strings('perps.transactions.details.market')} value={getPerpsDisplaySymbol(asset)} />
      <KeyValueRow keyLabel={strings('perps.transactions.details.rate')} value={fundingAmount.rate} />
    </DetailsScreen>
  );
}
