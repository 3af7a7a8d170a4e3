/*
 * Turns a typed USDT amount into a VORN purchase. The text is parsed and checked, then a quote is
 * requested after a pause, and the figures and the button follow from whichever quote matches the
 * amount now in the field. With an exchange address in the config the button buys on that quote;
 * without one it opens a purchase at the list price. The exchange service holds quotes, progress
 * and outcomes, while this component keeps only the text. A purchase that is not complete replaces
 * the whole form.
 */
import {
  BannerAlert,
  BannerAlertSeverity,
  Button,
  ButtonSize,
  Figure,
  KeyValueRow,
  QuoteCountdown,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { areAddressesEqual } from '@nembra/primitives';
import { getVornSettlementSymbol } from '@nembra/vorn-protocol';
import { type ReactNode, useEffect, useState } from 'react';
import { View } from 'react-native';
import {
  AmountField,
  getQuotedExchangePreview,
  getVornWorth,
  readVornEntry,
  UNKNOWN_AMOUNT,
  useIsOver,
  writeAmount,
} from '~/components/UI/VornCommerce';
import {
  describeVornError,
  useVornBalances,
  useVornFiat,
  type VornPageContext,
  VornPageFooter,
} from '~/components/UI/VornProgramme';
import { strings } from '~/locales/i18n';
import { VORN_EXCHANGE_QUOTE_LIFE_MS } from '~/util/vorn/exchange';
import { writeNumberOf } from '~/util/vorn/write-amounts';
import { getListedVorn } from './getListedVorn';
import { OpenPurchase } from './OpenPurchase';
import { VornTradeSelectorsIDs as IDs } from './testIds';
import { useVornDirectExchange } from './useVornDirectExchange';

/** The quote is requested after this pause in typing. */
const TYPING_PAUSE_MS = 400;
/** Reduced row height, so that the button is visible above the tabs. */
const FACT = 'min-h-9 py-0';

type ExchangePanelProps = VornPageContext & {
  /** Shown between the paid and the received token. */
  directionSwitch?: ReactNode;
};

/** Buys VORN for USDT. */
export function ExchangePanel({ config, wallet, isConnected, directionSwitch }: ExchangePanelProps) {
  const tw = useTailwind();
  const toFiat = useVornFiat();
  const [text, setText] = useState('');
  const { exchange, state } = useVornDirectExchange(config, wallet);
  const { data: balances, refetch } = useVornBalances(config, wallet, { enabled: isConnected });
  const { quote, quoteError, isQuoting, action, stage, error, bought, purchase, isPending, allowedRaw } = state;
  const { usdtDecimals, vornDecimals, exchangeAddress, vornPriceUsdt } = config;
  const usdtSymbol = getVornSettlementSymbol(config.chainId);
  // The balances are looked up by lower-case token address. Until they have loaded this is
  // undefined, and no upper limit is known for the entry.
  const balance = balances?.[config.usdtToken.toLowerCase()];
  const { raw, problem } = readVornEntry(text, usdtDecimals, { most: balance });
  const isBusy = action !== undefined;
  // The amount worth a quote. An amount above the balance still has a raw value for display, but
  // is not asked for.
  const asked = problem || !isConnected ? undefined : raw;

  // Each change cancels the timer of the one before, so only the last amount within the pause is
  // requested. An entry without a usable amount is passed on with no delay, since there is no
  // typing to wait for.
  useEffect(() => {
    const timer = setTimeout(() => exchange.quote(asked), asked ? TYPING_PAUSE_MS : 0);
    return () => clearTimeout(timer);
  }, [exchange, asked]);
  // The user has seen the outcome, so the next visit begins without it.
  useEffect(() => exchange.forgetOutcome, [exchange]);
  // Either way of buying ends in a hash. The effect below depends on the hash and not on the
  // objects, so a later state update for the same purchase doesn't wipe what the user has typed
  // since.
  const boughtHash = bought?.txHash ?? purchase?.deliveryTxHash;
  useEffect(() => {
    if (!boughtHash) return;
    setText('');
    refetch();
  }, [boughtHash, refetch]);
  // Refresh the balance after failed purchases too, and when one from an earlier run of the app ends.
  const isMoving = isPending || isBusy;
  // The work is in the cleanup: nothing happens when a transaction starts, and the balance is
  // fetched once isMoving turns false again, whatever the outcome.
  useEffect(() => (isMoving ? () => void refetch() : undefined), [isMoving, refetch]);

  // A quote counts only for the exact amount in the field. With 6 decimals, a quote for 10 USDT
  // has the payment "10000000"; after typing 100 the raw amount is 100000000, so the old figures
  // disappear at once instead of staying through the pause.
  const current = quote && raw !== undefined && quote.paymentAmountRaw === String(raw) ? quote : undefined;
  // The list price is used only where the config has no exchange address. With an address, the
  // received amount has to come from a quote.
  const listed = exchangeAddress || raw === undefined ? undefined : getListedVorn(raw, config);
  const received = current ? BigInt(current.netVornRaw) : listed;
  const receivedText = received === undefined ? undefined : writeAmount(received, vornDecimals);
  const isOver = useIsOver(current?.expiresAt, Date.now);
  // A quote also counts as expired when the config now names another exchange contract than the
  // one it was made for.
  const isExpired = isOver || (current !== undefined && !areAddressesEqual(current.exchange, exchangeAddress));
  const worth = received === undefined ? undefined : getVornWorth(received, config);
  const preview = getQuotedExchangePreview(current, usdtDecimals, vornDecimals, vornPriceUsdt);

  // With an exchange address, a valid quote is bought and an expired or absent one is requested
  // again, without the typing pause. Otherwise a purchase is opened for the typed payment and the
  // VORN shown. The button is disabled while asked is undefined, so raw has passed the entry check
  // by then.
  const submit = () => {
    if (exchangeAddress) return current && !isExpired ? exchange.buy() : exchange.quote(raw);
    return raw !== undefined && received !== undefined && exchange.purchase(raw, received);
  };
  // After a failed quote there is no received amount, which would otherwise disable the button.
  // This keeps it enabled as a retry.
  const canAskAgain = quoteError !== undefined && asked !== undefined;
  // Without a received amount the button says either to try again or just to buy. An expired quote
  // still has its amount, so expiry is checked before the amount is put in the label.
  const label = !receivedText
    ? strings(canAskAgain ? 'vorn.try_again' : 'vorn_trade.buy')
    : isExpired
      ? strings('vorn_trade.new_price')
      : strings('vorn_trade.buy_amount', { amount: receivedText });
  // Only one message is shown, in order of urgency: a fault in the entry, a pending transaction, a
  // failed action, a failed quote. A pending transaction is mentioned only when no action is
  // running here, because the stage text covers that case.
  const message =
    (problem &&
      strings(problem === 'too_much' ? 'vorn_trade.too_much' : 'vorn_trade.too_many_decimals', {
        symbol: usdtSymbol,
        decimals: usdtDecimals,
      })) ??
    (isPending && !isBusy ? strings('vorn_trade.pending') : undefined) ??
    (error && describeVornError(error)) ??
    (quoteError && describeVornError(quoteError, { isQuote: true }));

  // This return has to stay below all the hooks, so that their order is the same in every render.
  // A complete purchase doesn't leave the form; it is reported there by the success banner.
  if (purchase && purchase.status !== 'COMPLETE') {
    return <OpenPurchase config={config} exchange={exchange} state={state} />;
  }
  // The blank in place of a missing fiat worth keeps the line's height, so the layout doesn't jump
  // when a quote arrives. An allowance of '0' is compared explicitly because a non-empty string is
  // truthy.
  return (
    <View style={tw('gap-4')}>
      <AmountField
        label={strings('vorn_trade.you_pay')}
        text={text}
        onChange={(next) => {
          setText(next);
          exchange.forgetOutcome();
        }}
        symbol={usdtSymbol}
        secondary={toFiat(text)}
        balance={
          balance === undefined
            ? undefined
            : strings('vorn_trade.balance', { amount: `${writeAmount(balance, usdtDecimals)} ${usdtSymbol}` })
        }
        isDisabled={isBusy}
        testID={IDs.AMOUNT}
      />
      {directionSwitch}
      <View>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {strings('vorn_trade.you_receive')}
        </Text>
        <Figure
          amount={receivedText ?? (isQuoting ? '…' : UNKNOWN_AMOUNT)}
          unit="VORN"
          color={receivedText ? TextColor.TextDefault : TextColor.TextMuted}
          testID={IDs.RECEIVED}
        />
        <Text color={TextColor.TextAlternative}>{toFiat(worth) ?? ' '}</Text>
      </View>
      {current ? (
        <View>
          <KeyValueRow twClassName={FACT} keyLabel={strings('vorn_trade.rate')} value={writeNumberOf(preview.rate)} />
          <KeyValueRow
            twClassName={FACT}
            keyLabel={strings('vorn_trade.before_fee')}
            value={`${writeAmount(current.grossVornRaw, vornDecimals)} VORN`}
          />
          <KeyValueRow
            twClassName={FACT}
            keyLabel={strings('vorn_trade.fee')}
            value={`${writeAmount(current.feeVornRaw, vornDecimals)} VORN`}
          />
          <KeyValueRow
            twClassName={FACT}
            keyLabel={strings('vorn_trade.at_least')}
            value={`${writeAmount(current.minimumVornRaw, vornDecimals)} VORN`}
          />
        </View>
      ) : null}
      {current && !isBusy ? (
        <QuoteCountdown
          expiresAt={current.expiresAt}
          lifeMs={VORN_EXCHANGE_QUOTE_LIFE_MS}
          describe={({ seconds }) => strings('vorn_trade.holds_for', { seconds })}
          testID={IDs.QUOTE}
        />
      ) : null}
      {allowedRaw && allowedRaw !== '0' && !isBusy && !isPending ? (
        <Text color={TextColor.TextAlternative} testID={IDs.ALLOWED}>
          {strings('vorn_trade.still_allowed', { amount: `${writeAmount(allowedRaw, usdtDecimals)} ${usdtSymbol}` })}
        </Text>
      ) : null}
      <VornPageFooter>
        {stage ? <Text>{strings(`vorn_trade.stage_${stage}`)}</Text> : null}
        {bought || purchase ? (
          <BannerAlert
            severity={BannerAlertSeverity.Success}
            description={strings('vorn_trade.bought', {
              amount: writeAmount(bought?.vornRaw ?? purchase?.vornAmount ?? '0', vornDecimals),
            })}
            testID={IDs.MESSAGE}
          />
        ) : null}
        {message ? (
          <BannerAlert severity={BannerAlertSeverity.Warning} description={message} testID={IDs.MESSAGE} />
        ) : null}
        <Button
          size={ButtonSize.Lg}
          isFullWidth
          isDisabled={!isConnected || asked === undefined || (received === undefined && !canAskAgain) || isPending}
          isLoading={isBusy || isQuoting}
          onPress={submit}
          testID={IDs.SUBMIT}
        >
          {label}
        </Button>
      </VornPageFooter>
    </View>
  );
}
