/*
 * Holds the steps around a quote: its details, the choice among several quotes, the warnings
 * before sending, and the slippage sheets. They share the active quote and the navigation calls of
 * useQuickBuyContext, so a quote picked in the list is the one the details and warnings then
 * describe. The details screen leads to the list and opens the slippage sheets. A warning hands
 * its own stop value to confirm, which tells the context what the user has accepted.
 */
import {
  BannerAlert,
  Button,
  ButtonIcon,
  ButtonRow,
  ButtonSize,
  ChoiceRow,
  Icon,
  IconColor,
  IconSize,
  KeyValueRow,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { formatPercent, formatTokenQuantity } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { AUTO_SLIPPAGE_VALUE, CustomSlippageSheet, DefaultSlippageSheet } from '~/components/UI/Slippage';
import { locale, strings } from '~/locales/i18n';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { formatFiat } from '~/util/amounts';
import { nameProvider } from '~/util/swaps';
import { useQuickBuyContext } from '../QuickBuyContext';
import { useQuoteTexts } from '../quotes/useQuoteTexts';
import { QuickBuySelectorsIDs as IDs } from '../testIds';
import { FeeRows } from './AmountScreen';
import { QuickBuyQuoteCountdown, QuickBuySubScreenHeader } from './pieces';
import { QUOTES_PLACEHOLDER_DATA, QuoteList } from './QuoteList';

/**
 * Without quote texts only the header and the slippage row remain, so the slippage can still be
 * changed when there is no quote. The provider row can be pressed only if the feature is on and
 * there is more than one quote to choose from.
 */
export function QuoteDetailsScreen() {
  const tw = useTailwind();
  const { activeQuote, features, goBack, onClose, openScreen, openSlippage, quoting, slippage, tradeMode } =
    useQuickBuyContext();
  const texts = useQuoteTexts(activeQuote, tradeMode === 'buy');
  // Any impact level other than normal gets the danger icon and colour.
  const isHigh = texts && texts.impact.level !== 'normal';
  return (
    <View style={tw('gap-2')}>
      <QuickBuySubScreenHeader title={strings('quick_buy.quote')} onBack={goBack} onClose={onClose} />
      {texts ? (
        <>
          <QuickBuyQuoteCountdown {...quoting}>
            <Text>{texts.rate}</Text>
          </QuickBuyQuoteCountdown>
          <FeeRows />
          <KeyValueRow
            keyLabel={strings('quick_buy.price_impact')}
            value={texts.impact.formattedPriceImpact}
            valueTextProps={{ color: isHigh ? TextColor.ErrorDefault : TextColor.TextDefault }}
            valueStartAccessory={
              isHigh ? <Icon name="Danger" size={IconSize.Sm} color={IconColor.ErrorDefault} /> : undefined
            }
          />
          <KeyValueRow keyLabel={strings('quick_buy.at_least')} value={texts.minimum} />
          <KeyValueRow keyLabel={strings('quick_buy.arrives_in')} value={texts.time} />
          {features.selectQuote && quoting.quotes.length > 1 ? (
            <ChoiceRow
              avatar={null}
              label={strings('quick_buy.provider')}
              value={texts.provider}
              onPress={() => openScreen('selectQuote')}
            />
          ) : (
            <KeyValueRow keyLabel={strings('quick_buy.provider')} value={texts.provider} />
          )}
        </>
      ) : null}
      <KeyValueRow
        keyLabel={strings('quick_buy.slippage')}
        value={
          slippage && slippage !== AUTO_SLIPPAGE_VALUE
            ? formatPercent(Number(slippage), { maximumFractionDigits: 5 })
            : strings('quick_buy.slippage_auto')
        }
        valueEndAccessory={
          <ButtonIcon
            iconName="Edit"
            iconProps={{ color: IconColor.PrimaryDefault }}
            accessibilityLabel={strings('quick_buy.change_slippage')}
            onPress={openSlippage}
          />
        }
      />
    </View>
  );
}

/**
 * Lists the quotes for selection. While loading it shows the placeholders instead of the rows, so
 * an old quote cannot be picked then.
 */
export function SelectQuoteScreen() {
  const tw = useTailwind();
  const { activeQuote, chooseQuote, onClose, openScreen, quoting } = useQuickBuyContext();
  const currency = useSelector(selectCurrentCurrency);
  // A missing value stays undefined, so the row leaves the text out instead of showing a zero
  // amount. The string "0" is truthy and is still formatted.
  const write = (value: string | undefined) => (value ? formatFiat(new BigNumber(value), currency) : undefined);
  // Selection compares request ids, not objects. With no active quote, no row is selected.
  const rows = quoting.quotes.map(({ cost, quote }) => ({
    provider: { name: nameProvider({ quote }) },
    receiveAmount: formatTokenQuantity(quote.dest.normalizedAmount ?? 0, locale),
    formattedReceiveAmountFiat: write(quote.dest.valueInCurrency),
    destTokenSymbol: quote.destAsset.symbol,
    formattedTotalCost: write(cost?.valueInCurrency),
    quoteRequestId: quote.requestId,
    isSelected: quote.requestId === activeQuote?.quote.requestId,
    onPress: chooseQuote,
  }));
  // Back names the details screen explicitly, since that is where this list is opened from.
  return (
    <View style={tw('gap-2')}>
      <QuickBuySubScreenHeader
        title={strings('quick_buy.quotes')}
        onBack={() => openScreen('quoteDetails')}
        onClose={onClose}
      />
      <QuoteList data={quoting.isLoading ? QUOTES_PLACEHOLDER_DATA : rows} />
    </View>
  );
}

/** A warning before the trade is sent. Continuing opens the next warning, or sends the quote shown here. */
export function PriceImpactConfirmScreen() {
  const tw = useTailwind();
  const sheet = useQuickBuyContext();
  const { activeQuote, canConfirm, confirm, destToken, goBack, isBusy, onClose, problem, quoting, stop } = sheet;
  const texts = useQuoteTexts(activeQuote, sheet.tradeMode === 'buy');
  // Without a pending warning there is nothing to confirm. The hooks above have already run, which
  // keeps their order the same between renders.
  if (!stop) return null;
  const impact = texts?.impact.formattedPriceImpact ?? '';
  // Not being able to confirm while idle means the shown quote can no longer be used. The second
  // button then fetches a new one, or is disabled if a problem is present. With a usable quote it
  // calls confirm with this stop, so accepting one warning is not taken as accepting another.
  const isStale = !isBusy && !canConfirm;
  return (
    <View style={tw('gap-4')}>
      <QuickBuySubScreenHeader title={strings('quick_buy.look_twice')} onBack={goBack} onClose={onClose} />
      <View style={tw('gap-2')}>
        <Icon name="Danger" size={IconSize.Xl} color={IconColor.ErrorDefault} />
        <Text variant={TextVariant.HeadingLg} accessibilityRole="header">
          {strings(`quick_buy.stops.${stop}.title`, { symbol: destToken?.symbol ?? '', impact })}
        </Text>
        <Text color={TextColor.TextAlternative}>{strings(`quick_buy.stops.${stop}.text`)}</Text>
      </View>
      {stop === 'priceImpact' && texts?.impactFiat ? (
        <BannerAlert severity="danger" description={strings('quick_buy.lost', { amount: texts.impactFiat })} />
      ) : null}
      {texts?.received ? (
        <View>
          <KeyValueRow
            keyLabel={strings('quick_buy.you_pay')}
            value={`${sheet.amount.sourceAmount} ${sheet.sourceToken?.symbol}`}
          />
          <KeyValueRow keyLabel={strings('quick_buy.at_least')} value={texts.minimum} />
        </View>
      ) : null}
      <ButtonRow>
        <Button size={ButtonSize.Lg} isFullWidth onPress={goBack}>
          {strings('quick_buy.not_now')}
        </Button>
        <Button
          size={ButtonSize.Lg}
          isFullWidth
          variant="secondary"
          isLoading={isBusy}
          isDisabled={isStale && problem !== undefined}
          onPress={isStale ? quoting.refresh : () => confirm(stop)}
          testID={IDs.STOP_CONFIRM}
        >
          {strings(isStale ? 'quick_buy.get_quote' : 'quick_buy.trade_anyway')}
        </Button>
      </ButtonRow>
    </View>
  );
}

/** Shown over the sheet while the slippage is being changed. */
export function SlippageSheets() {
  const { changeSlippage, closeSlippage, slippage, slippageSheet } = useQuickBuyContext();
  // Chooses between the default and the custom sheet. It outlives a closed sheet, because this
  // component only returns null then and may stay mounted.
  const [isCustomDue, setIsCustomDue] = useState(false);
  if (slippageSheet === undefined) return null;
  if (isCustomDue) {
    // Clears the flag as well as closing. Otherwise the next opening would start at the custom
    // sheet instead of the default one.
    const leave = () => {
      setIsCustomDue(false);
      closeSlippage();
    };
    return <CustomSlippageSheet slippage={slippage} onConfirm={changeSlippage} goBack={leave} />;
  }
  return (
    <DefaultSlippageSheet
      slippage={slippage}
      onConfirm={changeSlippage}
      onCustom={() => setIsCustomDue(true)}
      goBack={closeSlippage}
    />
  );
}
