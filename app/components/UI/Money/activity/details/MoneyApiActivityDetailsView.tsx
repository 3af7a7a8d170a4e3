/*
 * Shows the details of a back-end entry or of a declined card purchase. The route parameters
 * select one of three variants, and each turns its data into display texts, facts and colours for
 * the same shared layout. Settled purchases can be enriched with the issuer's data, while cashback
 * and refunds show the date as their only fact. Declined purchases have no transaction to open in
 * an explorer.
 */
import type { CardTransaction } from '@nembra/card-controller';
import { BannerAlert, TextColor } from '@nembra/design-system';
import type { MoneyApiActivity } from '@nembra/money-account-controller';
import { useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';
import { strings, type TextKey } from '~/locales/i18n';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { formatCardAmount, getCardDeclineReasonLabel } from '~/util/card';
import { useParams } from '~/util/navigation/navUtils';
import { accountsApiActivityDisplayInfo, cardTransactionDisplayInfo } from '../describe';
import { formatActivityDate } from './formatActivityDate';
import { MoneyDetailsContent, type MoneyFact } from './MoneyDetailsContent';

type Params = NonNullable<RouteParams[typeof RouteNames.MONEY.CARD_TRANSACTION_DETAILS]>;

const HEROES: Record<string, TextKey | undefined> = {
  card: 'money.api_activity_details.hero_card',
  cashback: 'money.api_activity_details.hero_cashback',
  refund: 'money.api_activity_details.hero_refund',
};
/**
 * Kinds without a title of their own share a general one, and inherited Object members are not
 * taken for titles.
 */
const heroOf = (kind: string) =>
  strings((Object.hasOwn(HEROES, kind) && HEROES[kind]) || 'money.api_activity_details.hero_other');

/** Details of an entry from the back end or the card's issuer. */
export function MoneyApiActivityDetailsView() {
  const { goBack } = useNavigation();
  const { activity, enrichment, cardTransaction } = useParams<Params>();
  // Either parameter is enough; `enrichment` alone gives the screen nothing to show.
  const isEmpty = !activity && !cardTransaction;
  // Leaving the screen is a side effect, so it waits until after rendering. Until then the
  // component returns null.
  useEffect(() => {
    if (isEmpty) goBack();
  }, [isEmpty, goBack]);
  // A declined purchase takes precedence if both parameters are present. This return has to stay
  // below the hooks, which must run in the same order on each render.
  if (cardTransaction) return <MoneyDeclinedCardDetailsContent transaction={cardTransaction} />;
  if (!activity) return null;
  return activity.kind === 'card' ? (
    <MoneySettledCardDetailsContent activity={activity} enrichment={enrichment} />
  ) : (
    <MoneyApiActivityDetailsContent activity={activity} />
  );
}

function MoneyApiActivityDetailsContent({ activity }: { activity: MoneyApiActivity }) {
  // Without card data the description is the same general card text for each kind, so the label,
  // which names the kind, replaces it below.
  const display = accountsApiActivityDisplayInfo(activity);
  return (
    <MoneyDetailsContent
      display={{ ...display, description: display.label }}
      hero={heroOf(activity.kind)}
      facts={[[strings('money.api_activity_details.date'), formatActivityDate(activity.time)]]}
      statusLabel={strings('money.api_activity_details.completed')}
      statusColor={TextColor.SuccessDefault}
      amountColor={display.isIncoming ? TextColor.SuccessDefault : TextColor.TextDefault}
      explorerChainId={activity.chainId}
      explorerHash={activity.hash}
    />
  );
}

type SettledProps = { activity: MoneyApiActivity; enrichment?: CardTransaction };

/**
 * Works without `enrichment` too: the texts then come from the entry alone, and the merchant,
 * place, price and reference have no value, so their rows are left out.
 */
export function MoneySettledCardDetailsContent({ activity, enrichment }: SettledProps) {
  const display = accountsApiActivityDisplayInfo(activity, enrichment);
  return (
    <MoneyDetailsContent
      display={display}
      hero={heroOf(activity.kind)}
      facts={[
        [strings('money.api_activity_details.date'), formatActivityDate(activity.time)],
        ...factsOfCard(enrichment),
      ]}
      statusLabel={strings('money.api_activity_details.completed')}
      statusColor={TextColor.SuccessDefault}
      amountColor={display.isIncoming ? TextColor.SuccessDefault : TextColor.TextDefault}
      explorerChainId={activity.chainId}
      explorerHash={activity.hash}
    />
  );
}

function MoneyDeclinedCardDetailsContent({ transaction }: { transaction: CardTransaction }) {
  const display = cardTransactionDisplayInfo(transaction);
  // The layout does not show `display.label`, so the reason is fetched again for the banner, with
  // a general title if there is none.
  const reason = getCardDeclineReasonLabel(transaction);
  return (
    <MoneyDetailsContent
      display={display}
      hero={strings('money.api_activity_details.hero_declined')}
      notice={
        <BannerAlert
          severity="danger"
          twClassName="mb-4"
          title={reason ?? strings('card.transactions.declined')}
          description={strings('money.api_activity_details.nothing_taken')}
        />
      }
      facts={[
        [strings('money.api_activity_details.date'), formatActivityDate(transaction.timestamp)],
        ...factsOfCard(transaction),
      ]}
      statusLabel={strings('money.api_activity_details.declined')}
      statusColor={TextColor.ErrorDefault}
      amountColor={TextColor.TextAlternative}
    />
  );
}

/** The merchant, the original amount and the reference, as the issuer reports them. */
function factsOfCard(transaction: CardTransaction | undefined): MoneyFact[] {
  // The empty object lets a missing purchase pass through, with each value undefined.
  const { merchant, originalAmount, reference } = transaction ?? {};
  // Rows appear in this order. The place is joined from the parts that exist, so a city without a
  // country code stands alone without a comma. The charged amount is marked so that privacy mode
  // masks it, and it has no sign because no direction is passed.
  return [
    [strings('money.api_activity_details.merchant'), merchant?.name],
    [
      strings('money.api_activity_details.place'),
      [merchant?.city, merchant?.countryCode].filter(Boolean).join(', ') || undefined,
    ],
    [strings('money.api_activity_details.charged'), originalAmount && formatCardAmount(originalAmount), true],
    [strings('money.api_activity_details.reference'), reference],
  ];
}
