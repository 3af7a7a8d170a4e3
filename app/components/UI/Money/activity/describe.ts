/*
 * Turns back-end entries and card purchases into the texts of an activity row, and words the
 * subtitle for on-chain records. Raw token units become a decimal amount first, and that one value
 * feeds both the kUSD text and the dollar text. Card data from the issuer is laid over the
 * back-end texts afterwards, so an entry without it is still complete. The signs are part of the
 * texts.
 */
import type { CardTransaction } from '@nembra/card-controller';
import type { IconName } from '@nembra/design-system';
import type { MoneyApiActivity } from '@nembra/money-account-controller';
import { renderShortAddress } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';
import { KUSD_TOKEN } from '~/constants/kusd';
import { MONEY_ACCOUNT_DISPLAY_SYMBOL } from '~/constants/money';
import { locale, strings, type TextKey } from '~/locales/i18n';
import { formatCardAmount, getCardDeclineReasonLabel } from '~/util/card';
import { getIntlNumberFormatter } from '~/util/intl';
import { moneyFormatUsd, perpsPredictServiceFamily } from '~/util/money';

/** The texts of an activity row. */
export type MoneyActivityDisplayInfo = {
  description: string;
  label: string;
  /**
   * May be empty when the amount of an on-chain record cannot be read.
   */
  primaryAmount: string;
  /**
   * In dollars, or in the merchant's currency for a card purchase abroad. Empty when there is
   * nothing to add to the primary amount.
   */
  fiatAmount: string;
  isIncoming: boolean;
  icon: IconName;
  status: 'confirmed' | 'pending' | 'failed';
};

const KINDS: Record<string, TextKey | undefined> = {
  card: 'money.transaction.purchase',
  cashback: 'money.transaction.kusd_back',
  refund: 'money.transaction.refund',
};
/**
 * Kinds that are not listed here, unknown ones included, are written with a minus.
 */
const INCOMING = ['cashback', 'refund'];

/** A signed amount in kUSD, to the cent. */
export function writeKusd(amount: BigNumber, sign: '' | '+' | '-'): string {
  // Converting to a number would round some halves down.
  const cents = amount.toFixed(2, BigNumber.ROUND_HALF_UP);
  // Takes the rounded text as it is, and two fraction digits at least keep 1.50 from becoming 1.5.
  const text = getIntlNumberFormatter(locale, { minimumFractionDigits: 2 }).format(cents);
  return `${sign}${text} ${MONEY_ACCOUNT_DISPLAY_SYMBOL}`;
}

/** Texts for an entry from the back end, with the merchant and the original price when the card's issuer knows them. */
export function accountsApiActivityDisplayInfo(
  { kind, amount, token }: MoneyApiActivity,
  card?: CardTransaction,
): MoneyActivityDisplayInfo {
  const isIncoming = INCOMING.includes(kind);
  const sign = isIncoming ? '+' : '-';
  // With 6 decimals, an amount of 1005000 becomes 1.005; rounding is left to the formatters.
  const units = new BigNumber(amount).shiftedBy(-token.decimals);
  // The own-property check keeps a kind such as "constructor" from finding a member inherited from
  // Object.
  const label = (Object.hasOwn(KINDS, kind) && KINDS[kind]) || 'money.transaction.other';
  const info: MoneyActivityDisplayInfo = {
    description: strings('money.transaction.card'),
    label: strings(label),
    primaryAmount: writeKusd(units, sign),
    fiatAmount: `${sign}${moneyFormatUsd(units)}`,
    isIncoming,
    icon: 'Card',
    status: 'confirmed',
  };
  // Cashback and refunds keep the general texts even if a card purchase is passed along.
  if (kind !== 'card' || !card) return info;
  const { originalAmount, isDebit, merchant } = card;
  // Without an original amount the purchase counts as domestic and keeps its dollar text.
  const isForeign = originalAmount !== undefined && originalAmount.currency.toUpperCase() !== 'USD';
  return {
    ...info,
    description: merchant?.name || info.description,
    fiatAmount: isForeign ? formatCardAmount(originalAmount, isDebit) : info.fiatAmount,
  };
}

/** Texts for a purchase that the issuer declined. No money has moved. */
export function cardTransactionDisplayInfo(transaction: CardTransaction): MoneyActivityDisplayInfo {
  // Amounts are formatted without a direction and so carry no sign. The original amount appears
  // only if its currency differs from the billing currency, ignoring case.
  const { merchant, description, billingAmount, originalAmount } = transaction;
  return {
    description: merchant?.name || description || strings('money.transaction.card'),
    label: getCardDeclineReasonLabel(transaction) ?? strings('money.transaction.declined'),
    primaryAmount: formatCardAmount(billingAmount),
    fiatAmount:
      originalAmount && originalAmount.currency.toUpperCase() !== billingAmount.currency.toUpperCase()
        ? formatCardAmount(originalAmount)
        : '',
    isIncoming: false,
    icon: 'Card',
    status: 'failed',
  };
}

const SERVICES = {
  perps: 'transaction_details.label.perps_account',
  predict: 'transaction_details.label.predictions_account',
} as const;

/** Where the money of a transaction came from or went to. */
export function deriveSubtitle(
  action: string,
  transaction: TransactionMeta,
  symbol?: string,
  explicit?: string,
  paymentMethod?: string,
): string | undefined {
  // An explicit text wins over everything, and a perps or predict account wins over the action,
  // whatever the token is.
  if (explicit) return explicit;
  const service = perpsPredictServiceFamily(transaction);
  if (service) return strings(SERVICES[service]);
  const kusd = KUSD_TOKEN.symbol;
  switch (action) {
    case 'converted':
      return symbol ? `${symbol} → ${kusd}` : undefined;
    case 'sent':
      return symbol && symbol !== kusd ? `${kusd} → ${symbol}` : kusd;
    case 'received': {
      const { from } = transaction.txParams;
      return from && strings('money.transaction.received_from', { address: renderShortAddress(from) });
    }
    case 'deposited':
      // The most specific source comes first: the payment method, then the name of the fiat
      // provider, then the token symbol.
      return paymentMethod || prettifyFiatProvider(transaction.nembraPay?.fiat?.provider) || symbol;
    default:
      return symbol;
  }
}

/** Turns "/providers/transak-native" into "Transak". */
function prettifyFiatProvider(provider: string | undefined): string | undefined {
  // A missing provider, or a path that ends in a slash, leaves the name empty and gives undefined,
  // so the caller moves on to the symbol.
  const [name = ''] = provider?.split('/').at(-1)?.split('-') ?? [];
  return name ? `${name.charAt(0).toUpperCase()}${name.slice(1)}` : undefined;
}
