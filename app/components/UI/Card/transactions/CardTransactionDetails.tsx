/*
 * Shows a single card payment, taken from the loaded list where possible and otherwise requested
 * by its id. The outer component settles where the payment comes from and shows a skeleton or an
 * error in the meantime; Details then lays out a payment that is certain to exist. Rows without a
 * value are left out, so the screen adapts to what the issuer supplies. Each funding source gets
 * its own block, with a link to a block explorer if one can be built.
 */
import type { CardTransaction } from '@nembra/card-controller';
import { CardTransactionStatus } from '@nembra/card-controller';
import {
  BannerAlert,
  Figure,
  KeyValueRow,
  Screen,
  SectionDivider,
  Skeleton,
  Text,
  TextButton,
  TextColor,
  useTailwind,
} from '@nembra/design-system';
import { renderShortAddress } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { View } from 'react-native';
import { useSelector, useStore } from 'react-redux';
import { ErrorView } from '~/components/UI/Ramp';
import { EngineHolder } from '~/core/Engine/holder';
import { useMask } from '~/hooks/useMask';
import { strings } from '~/locales/i18n';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import type { RootState } from '~/store/types';
import { formatCardAmount, getCardDeclineReasonLabel } from '~/util/card';
import { formatDateAndTime } from '~/util/intl';
import { useParams } from '~/util/navigation/navUtils';
import { openInBrowser } from '~/util/navigation/openInBrowser';
import { findBlockExplorerUrlForChain } from '~/util/networks';
import { cardQueries } from '../queries/cardQueries';
import { getCardProviderErrorMessage } from '../signIn/getCardProviderErrorMessage';
import { getMerchantCategoryLabel } from '../util/merchantCategory';
import { mapCaipChainIdToChainName } from '../util/tokenDisplay';
import { describeSource, formatSignedAmount, getTransactionName, getTransactionStatus } from './describeTransaction';
import { useCardTransactions } from './useCardTransactions';

/** Shows all details of one payment. */
export function CardTransactionDetails() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { id, providerId } = useParams<RouteParams[typeof RouteNames.CARD.TRANSACTION_DETAILS]>();
  // A payment that the list has not loaded is not found here, which enables the query below.
  // Otherwise no further request is needed.
  const listed = useCardTransactions().transactions.find((transaction) => transaction.id === id);
  const { data, error, refetch } = useQuery({
    queryKey: [...cardQueries.transactions.keys.all(), providerId, 'one', id],
    queryFn: async () => EngineHolder.context.CardController.getCardTransaction(id),
    enabled: !listed,
  });
  // The list's copy wins over the fetched one. Both are undefined during the first load, which
  // leads to the skeleton.
  const transaction = listed ?? data;
  // The payment is tested before the error, so a failed refetch does not hide one that is already
  // here.
  return (
    <Screen title={strings('card.transactions.details')} onBack={goBack} testID="card-transaction-details">
      {transaction ? (
        <Details transaction={transaction} />
      ) : error ? (
        <ErrorView
          title={strings('card.transactions.failed')}
          description={getCardProviderErrorMessage(error)}
          ctaOnPress={() => void refetch()}
        />
      ) : (
        <View style={tw('gap-4')}>
          <Skeleton height={64} width={200} />
          <Skeleton width={160} />
        </View>
      )}
    </Screen>
  );
}

function Details({ transaction }: { transaction: CardTransaction }) {
  const tw = useTailwind();
  const mask = useMask();
  // The figure receives the plain amount together with this flag, whereas the rows below mask
  // their text beforehand. A new row with an amount has to call mask itself.
  const isHidden = useSelector(selectPrivacyMode);
  const { timestamp, merchant, originalAmount, feeAmount, conversionRate, cardLastFour, reference } = transaction;
  const { fundingSources, status } = transaction;
  // Missing parts leave no stray comma: city "Paris" and country "FR" give "Paris, FR", and the
  // country alone gives "FR". With neither, the text is empty and the row disappears.
  const place = [merchant?.city, merchant?.countryCode].filter(Boolean).join(', ');
  // The order here is the order on the screen. The label is also the React key, so no two facts
  // may share a label. The rate appears only beside an original amount, because it says nothing
  // without one.
  const facts: [label: string, value: string | undefined][] = [
    [strings('card.transactions.status'), getTransactionStatus(transaction)],
    [strings('card.transactions.time'), formatDateAndTime(timestamp)],
    [strings('card.transactions.category'), getMerchantCategoryLabel(merchant?.category)],
    [strings('card.transactions.place'), place],
    [strings('card.transactions.charged'), originalAmount && mask(formatCardAmount(originalAmount))],
    [strings('card.transactions.rate'), originalAmount && conversionRate],
    [strings('card.transactions.fee'), feeAmount && mask(formatCardAmount(feeAmount))],
    [strings('card.transactions.card'), cardLastFour && `•••• ${cardLastFour}`],
    [strings('card.transactions.reference'), reference],
  ];
  return (
    <>
      <Figure amount={formatSignedAmount(transaction)} isHidden={isHidden} />
      <Text color={TextColor.TextAlternative} twClassName="pb-6">
        {getTransactionName(transaction)}
      </Text>
      {status === CardTransactionStatus.Failed ? (
        <BannerAlert
          severity="danger"
          twClassName="mb-4"
          title={strings('card.transactions.declined')}
          description={describeDecline(transaction)}
        />
      ) : null}
      {facts.map(([label, value]) => (value ? <KeyValueRow key={label} keyLabel={label} value={value} /> : null))}
      {fundingSources.map((source) => (
        <View key={`${source.txHash}-${source.currency}`} style={tw('pt-2')}>
          <SectionDivider />
          <KeyValueRow keyLabel={strings('card.transactions.paid_from')} value={describeSource(source, mask)} />
          <KeyValueRow
            keyLabel={strings('card.card_spending_limit.account_label')}
            value={renderShortAddress(source.walletAddress)}
          />
          <ExplorerLink source={source} />
        </View>
      ))}
    </>
  );
}

/** Most of the issuer's codes are only useful to its support, so they get a general text. */
function describeDecline(transaction: CardTransaction): string {
  const { declineReason } = transaction;
  // The presence check must come first, since "in" throws on undefined. A reason without a code
  // gets its own label if there is one, and otherwise the general text.
  if (!declineReason || !('code' in declineReason)) {
    return getCardDeclineReasonLabel(transaction) ?? strings('card.transactions.declined_text');
  }
  // The comparison ignores case, so "INSUFFICIENT_FUNDS" matches as well. Other codes are shown in
  // the issuer's spelling, so that the user can quote them to support.
  const { code } = declineReason;
  // The issuer gives this code also when the limit was too low.
  return code.toLowerCase() === 'insufficient_funds'
    ? strings('card.transactions.decline_reasons.money_or_limit')
    : strings('card.transactions.declined_code', { code });
}

function ExplorerLink({ source: { chainId, txHash } }: { source: CardTransaction['fundingSources'][number] }) {
  // Reads the store at render time without subscribing, so a later change of the networks alone
  // does not render the link again. The hook stands before the early returns, as React requires.
  const { getState } = useStore<RootState>();
  // Accepts only "0x" followed by 64 hexadecimal digits, in either case. A funding source with
  // another kind of reference gets no link.
  if (!chainId || !/^0x[\da-f]{64}$/i.test(txHash)) return null;
  const explorer = findBlockExplorerUrlForChain(chainId, selectEvmNetworkConfigurationsByChainId(getState()));
  if (!explorer) return null;
  // One trailing slash is removed from the explorer's address, so that joining it with "/tx/" does
  // not produce a double slash.
  return (
    <TextButton twClassName="py-3" onPress={() => openInBrowser(`${explorer.replace(/\/$/, '')}/tx/${txHash}`)}>
      {strings('card.transactions.view_on_chain', { network: mapCaipChainIdToChainName(chainId) })}
    </TextButton>
  );
}
