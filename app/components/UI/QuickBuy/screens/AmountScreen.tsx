/*
 * Draws the amount step of the quick trade sheet from the shared state in useQuickBuyContext.
 * Typing, the quick amounts and the fiat toggle all go through the context's amount object; the
 * quote, the fees and the confirm button are then drawn from what the context holds in return. The
 * flag isTyping ties the parts together: while it is set, Amount shows the keypad, QuoteSummary
 * drops its fee rows and Footer shows FeeLine instead. AmountScreen does not render Footer, which
 * is exported separately, as are Toolbar, Amount and FeeRows.
 */
import { UncertainTradeError } from '@nembra/bridge-status-controller';
import {
  BannerAlert,
  Button,
  ButtonIcon,
  ButtonSize,
  ChoiceRow,
  FontWeight,
  Icon,
  IconColor,
  IconSize,
  KeyValueRow,
  SegmentedControl,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import { formatTokenQuantity } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { AmountFigure, Keypad, QuickAmounts } from '~/components/UI/AmountEntry';
import { useIsTokenUnlisted } from '~/components/UI/Bridge';
import { TokenAvatar } from '~/components/UI/Tokens';
import { useMask } from '~/hooks/useMask';
import { locale, strings } from '~/locales/i18n';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { selectNetworkConfigurationByChainId } from '~/selectors/networkController';
import type { RootState } from '~/store/types';
import { formatFiat } from '~/util/amounts';
import { describeUnverifiedToken } from '~/util/assets';
import { describeObstacle } from '~/util/describeObstacle';
import { ImpactMoment, playImpact } from '~/util/haptics';
import { findNativeSourceToken, getCurrencySymbol } from '~/util/swaps';
import { useQuickBuyContext } from '../QuickBuyContext';
import { useQuoteTexts } from '../quotes/useQuoteTexts';
import { QuickBuySelectorsIDs as IDs } from '../testIds';
import type { TradeMode } from '../types';
import { QuickBuyBanners, QuickBuyDisabledSection, QuickBuyQuoteCountdown } from './pieces';

/**
 * Decimal places the keypad accepts for a fiat amount. A token amount uses the token's own
 * decimals instead.
 */
const FIAT_DECIMALS = 2;

/** The sheet's first screen: the amount, the paying token and the result. */
export function AmountScreen() {
  // Toolbar and the banners stay outside the disabled section, so the sheet can still be closed
  // and messages stay at full opacity while a trade is being sent.
  const tw = useTailwind();
  // A failed token check is mentioned only once there is a source amount, so the warning does not
  // greet a user who has entered nothing yet.
  const { isSubmitting, isHardwareSolanaBlocked, submissionError, verdict, target, amount, destToken } =
    useQuickBuyContext();
  // The hook must run on every render, even while destToken is undefined, so the banner below
  // tests destToken again before it reads the address.
  const isUnlisted = useIsTokenUnlisted(destToken);
  return (
    <View style={tw('gap-4')}>
      <Toolbar />
      <QuickBuyDisabledSection isDisabled={isSubmitting}>
        <View style={tw('gap-4')}>
          <Amount />
          <OtherToken />
          <QuoteSummary />
        </View>
      </QuickBuyDisabledSection>
      <QuickBuyBanners isHardwareSolanaBlocked={isHardwareSolanaBlocked} />
      {verdict.hasFailed && amount.sourceAmount ? (
        <BannerAlert
          severity="warning"
          description={strings('quick_buy.not_checked', { symbol: target.tokenSymbol })}
        />
      ) : null}
      {isUnlisted && destToken ? (
        <BannerAlert
          severity="warning"
          title={strings('token.unverified')}
          description={describeUnverifiedToken(destToken.address)}
        />
      ) : null}
      {submissionError ? <SubmissionFailure error={submissionError} /> : null}
    </View>
  );
}

/**
 * Shows why sending did not succeed, with separate wording for an outcome that is not known.
 */
function SubmissionFailure({ error }: { error: unknown }) {
  // An UncertainTradeError must not fall into this branch: its fallback text says the trade was
  // not sent, which cannot be claimed when the result is uncertain. Other errors use their own
  // description where describeObstacle finds one.
  if (!(error instanceof UncertainTradeError)) {
    return <BannerAlert severity="danger" description={describeObstacle(error) ?? strings('quick_buy.not_sent')} />;
  }
  return (
    <BannerAlert
      severity="danger"
      title={strings('send.uncertain_title')}
      description={strings('send.uncertain_description')}
    />
  );
}

/**
 * Shows the buy and sell switch if more than one trade mode is enabled. With a single mode there
 * is nothing to switch, so a heading with the mode and the target's symbol takes its place.
 */
export function Toolbar() {
  const tw = useTailwind();
  // Enlarged text would not fit the fixed width of the switch, so it then takes the free space of
  // the row.
  const isEnlarged = useIsTextEnlarged();
  const { features, tradeMode, changeTradeMode, onClose, target, isSubmitting } = useQuickBuyContext();
  // Options are disabled one by one because the toolbar is not inside QuickBuyDisabledSection.
  // Changing the mode during a submission would change the trade on screen while it is being sent.
  const options = features.tradeModes.map((value) => ({
    value,
    label: strings(`quick_buy.${value}`),
    isDisabled: isSubmitting,
    testID: `${IDs.MODE}-${value}`,
  }));
  return (
    <View style={tw('min-h-11 flex-row items-center justify-between gap-4')}>
      {options.length > 1 ? (
        <View style={tw(isEnlarged ? 'flex-1' : 'w-48')}>
          <SegmentedControl<TradeMode>
            accessibilityLabel={strings('quick_buy.mode')}
            options={options}
            value={tradeMode}
            onChange={changeTradeMode}
          />
        </View>
      ) : (
        <Text variant={TextVariant.HeadingSm}>{`${strings(`quick_buy.${tradeMode}`)} ${target.tokenSymbol}`}</Text>
      )}
      <ButtonIcon
        iconName="Close"
        accessibilityLabel={strings('quick_buy.close')}
        onPress={onClose}
        testID={IDs.CLOSE}
      />
    </View>
  );
}

/**
 * Shows the amount, its counterpart line, the quick amounts and the keypad. Pressing the figure
 * opens or closes the keypad. The counterpart line holds a skeleton while quotes load, then the
 * received amount, or the source token quantity if there is no quote text to show.
 */
export function Amount() {
  const tw = useTailwind();
  const sheet = useQuickBuyContext();
  const { amount, features, sourceToken, fiatRate, activeQuote, tradeMode, quickAmounts, balance, quoting } = sheet;
  const { isTyping, setIsTyping } = sheet;
  const currency = useSelector(selectCurrentCurrency);
  const texts = useQuoteTexts(activeQuote, tradeMode === 'buy');
  // The denomination decides the currency prefix or token unit, the keypad's decimals and which
  // way the toggle's label points.
  const isFiat = amount.denomination === 'fiat';
  const symbol = sourceToken?.symbol ?? '';

  // Buy pills are fiat values, sell pills are shares of the balance. A buy pill is selected by
  // comparing text, so the value 50 matches "50" but not "50.00", and only in fiat denomination. A
  // pill gets no onPress when it could not be worked out: buying needs a fiat rate, selling needs
  // a balance above zero. An undefined balance becomes NaN, which is not above zero either. The
  // closures may name pick before its declaration because they run only on a press.
  const pills =
    tradeMode === 'buy'
      ? quickAmounts.amounts.buyAmounts.map((value, index) => ({
          label: formatFiat(new BigNumber(value), currency),
          isSelected: isFiat && amount.text === String(value),
          onPress: fiatRate ? () => pick(() => amount.takeFiat(value)) : undefined,
          testID: IDs.quickAmount(index),
        }))
      : quickAmounts.amounts.sellPercents.map((percent, index) => ({
          label: percent === 100 ? strings('amount_entry.max') : strings('amount_entry.percent', { percent }),
          isSelected: amount.percent === percent,
          onPress: Number(balance) > 0 ? () => pick(() => amount.takePercent(percent)) : undefined,
          testID: IDs.quickAmount(index),
        }));
  // Common path of both pill kinds: haptic feedback, then the keypad closes, then the amount is
  // set. The haptic promise is not awaited, so the amount does not wait for it.
  const pick = (take: () => void) => {
    void playImpact(ImpactMoment.QuickAmountSelection);
    setIsTyping(false);
    take();
  };

  // After a percentage pill the keypad starts from an empty value, so the first key begins a new
  // amount. Otherwise it would append digits to a figure the user did not type. An amount without
  // a percentage is continued as it stands.
  return (
    <View style={tw('gap-4')}>
      <View>
        <Touchable
          accessibilityLabel={strings('quick_buy.type_amount')}
          aria-expanded={isTyping}
          onPress={() => setIsTyping(!isTyping)}
        >
          <AmountFigure
            text={amount.text}
            prefix={isFiat ? getCurrencySymbol(currency) : undefined}
            unit={isFiat ? undefined : symbol}
            hasCaret={isTyping}
            hasError={sheet.problem === 'not_enough'}
            testID={IDs.AMOUNT}
          />
        </Touchable>
        <View style={tw('min-h-11 flex-row items-center gap-1')}>
          {quoting.isLoading ? (
            <Skeleton width={180} height={20} />
          ) : (
            <Text color={TextColor.TextAlternative} testID={IDs.RECEIVED}>
              {texts?.received ? (
                <>
                  {`${strings('quick_buy.you_get')} `}
                  <Text fontWeight={FontWeight.Medium}>{texts.received}</Text>
                </>
              ) : (
                `${formatTokenQuantity(amount.sourceAmount ?? 0, locale)} ${symbol}`
              )}
            </Text>
          )}
          {features.fiatCryptoToggle && fiatRate ? (
            <ButtonIcon
              iconName="SwapVertical"
              iconProps={{ color: IconColor.PrimaryDefault, size: IconSize.Sm }}
              accessibilityLabel={
                isFiat
                  ? strings('quick_buy.switch_to_token', { symbol })
                  : strings('quick_buy.switch_to_fiat', { currency: currency.toUpperCase() })
              }
              onPress={amount.toggle}
              testID={IDs.TOGGLE}
            />
          ) : null}
        </View>
      </View>
      {features.quickAmountPills ? (
        <View style={tw('flex-row gap-1')}>
          <View style={tw('flex-1')}>
            <QuickAmounts amounts={pills} />
          </View>
          <Touchable
            accessibilityLabel={strings('quick_buy.edit_amounts')}
            onPress={() => sheet.openScreen('editQuickAmounts')}
            testID={IDs.EDIT_AMOUNTS}
            style={tw('w-14 items-center justify-center rounded-xl bg-muted')}
            pressedStyle={tw('bg-muted-pressed')}
          >
            <Icon name="Edit" size={IconSize.Md} />
          </Touchable>
        </View>
      ) : null}
      {isTyping ? (
        <Keypad
          value={amount.percent === undefined ? amount.text : ''}
          decimals={isFiat ? FIAT_DECIMALS : (sourceToken?.decimals ?? 0)}
          onChange={({ value }) => amount.type(value)}
        />
      ) : null}
    </View>
  );
}

/**
 * Row for the token on the other side of the target: the one paid with in a buy, the one received
 * in a sale. It can be pressed only if the payWithSheet feature is on.
 */
function OtherToken() {
  const { otherToken, tradeMode, balance, features, openScreen, sourceToken } = useQuickBuyContext();
  const currency = useSelector(selectCurrentCurrency);
  const mask = useMask();
  // The selector allows for a missing token because hooks have to run before the early return
  // below.
  const network = useSelector((state: RootState) =>
    otherToken ? selectNetworkConfigurationByChainId(state, otherToken.chainId)?.name : undefined,
  );
  if (!otherToken) return null;
  const { address, chainId, image, symbol, name = symbol, currencyExchangeRate } = otherToken;
  const isBuying = tradeMode === 'buy';
  // The context's balance is that of the token being sold. In a buy that is the token in this row;
  // in a sale it is not, so no balance is shown.
  const held = isBuying ? balance : undefined;
  // With an exchange rate the balance is shown as fiat: 2 tokens at a rate of 1500 give 3000.
  // Without one it falls back to the token quantity, and without a balance the row has no detail.
  // The text goes through mask before display.
  const worth =
    held && currencyExchangeRate
      ? formatFiat(new BigNumber(held).times(currencyExchangeRate), currency)
      : held && `${formatTokenQuantity(held, locale)} ${sourceToken?.symbol}`;
  return (
    <ChoiceRow
      avatar={<TokenAvatar address={address} chainId={chainId} name={name} image={image} />}
      label={strings(isBuying ? 'quick_buy.pay_with' : 'quick_buy.receive')}
      value={network ? strings('quick_buy.token_on_network', { symbol, network }) : symbol}
      detailLabel={worth ? strings('quick_buy.balance') : undefined}
      detail={worth && mask(worth)}
      onPress={features.payWithSheet ? () => openScreen('payWith') : undefined}
      testID={IDs.PAY_WITH}
    />
  );
}

/**
 * Shows the rate with its countdown, and the fees below it when the keypad is closed. The rate
 * opens the quote details if that feature is on, and is plain text otherwise. Nothing is drawn
 * until there are quote texts.
 */
function QuoteSummary() {
  const tw = useTailwind();
  const { activeQuote, features, isTyping, openScreen, quoting, tradeMode } = useQuickBuyContext();
  const texts = useQuoteTexts(activeQuote, tradeMode === 'buy');
  if (!texts) return null;
  const rate = <Text fontWeight={FontWeight.Medium}>{texts.rate}</Text>;
  return (
    <View>
      <QuickBuyQuoteCountdown {...quoting}>
        {features.quoteDetails ? (
          <Touchable
            accessibilityLabel={`${strings('quick_buy.quote')}, ${texts.rate}`}
            onPress={() => openScreen('quoteDetails')}
            testID={IDs.DETAILS}
            style={tw('min-h-11 flex-row items-center gap-1')}
          >
            {rate}
            <Icon name="ArrowRight" size={IconSize.Sm} color={IconColor.IconAlternative} />
          </Touchable>
        ) : (
          rate
        )}
      </QuickBuyQuoteCountdown>
      {isTyping ? null : (
        <View style={tw('pt-2')}>
          <FeeRows />
        </View>
      )}
    </View>
  );
}

/**
 * Fee rows shared by this screen and QuoteDetailsScreen, so both present a quote's costs alike.
 * The carriage and own-fee rows appear only if the quote has them. Carriage shows fiat as the main
 * value with the coin amount beside it; without a fiat value the coin amount becomes the main
 * value and is not repeated.
 */
export function FeeRows() {
  const { activeQuote, tradeMode } = useQuickBuyContext();
  const texts = useQuoteTexts(activeQuote, tradeMode === 'buy');
  if (!texts) return null;
  return (
    <>
      <KeyValueRow
        keyLabel={strings('quick_buy.network_fee')}
        value={texts.networkFee}
        valueStartAccessory={<Quiet>{texts.networkFeeInCoins}</Quiet>}
      />
      {texts.carriage ? (
        <KeyValueRow
          keyLabel={strings('bridge.carriage')}
          value={texts.carriageFiat ?? texts.carriage}
          valueStartAccessory={texts.carriageFiat ? <Quiet>{texts.carriage}</Quiet> : undefined}
        />
      ) : null}
      {texts.ourFeePercent ? (
        <KeyValueRow
          keyLabel={strings('quick_buy.our_fee')}
          value={texts.ourFee}
          valueStartAccessory={<Quiet>{strings('quick_buy.fee_included', { percent: texts.ourFeePercent })}</Quiet>}
        />
      ) : null}
      {texts.trusted ? <Quiet>{texts.trusted}</Quiet> : null}
    </>
  );
}

/**
 * A short form of `FeeRows`, for use while the keypad is open: it would push the rows off the sheet, and the button
 * must stay visible.
 */
function FeeLine() {
  const { activeQuote, tradeMode } = useQuickBuyContext();
  const texts = useQuoteTexts(activeQuote, tradeMode === 'buy');
  if (!texts) return null;
  // Absent costs leave falsy entries, which are filtered out before joining so that no stray
  // separator appears. If the fee has no amount, its percentage stands in for it.
  const parts = [
    `${strings('quick_buy.network_fee')} ${texts.networkFee}`,
    texts.carriage && `${strings('bridge.carriage')} ${texts.carriageFiat ?? texts.carriage}`,
    texts.ourFeePercent &&
      `${strings('quick_buy.our_fee')} ${texts.ourFee ?? strings('amount_entry.percent', { percent: texts.ourFeePercent })}`,
  ];
  return <Quiet>{parts.filter(Boolean).join(' · ')}</Quiet>;
}

/**
 * Small secondary text, used for the side values of the fee rows and for FeeLine.
 */
function Quiet({ children }: { children: string | undefined }) {
  return (
    <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
      {children}
    </Text>
  );
}

/** The confirm button, whose label says why it is disabled. */
export function Footer() {
  const tw = useTailwind();
  const sheet = useQuickBuyContext();
  const { amount, canConfirm, confirm, isBusy, isSubmitting, isTyping, problem, quoting, sourceToken } = sheet;
  const { target, tradeMode } = sheet;
  // What is being sold, in units of the source token, even if the amount was entered in fiat. It
  // counts as 0 before there is an amount.
  const sold = `${formatTokenQuantity(amount.sourceAmount ?? 0, locale)} ${sourceToken?.symbol ?? ''}`;
  // The quote ran out and nothing else is wrong or in progress. A problem comes first because its
  // label explains more than an offer to fetch a new quote.
  const isStale = !problem && quoting.isExpired && !isBusy;
  // In these two cases the button stays enabled but asks for new quotes instead of trading. After
  // a failure it keeps the problem's label and still refreshes when pressed.
  const canAskAgain = problem === 'failed' || isStale;
  // The order matters: a problem hides the stale state, which hides the trade label. The coin is
  // the native token of the source chain, for messages that need to name it.
  const label = problem
    ? strings(`quick_buy.problems.${problem}`, {
        symbol: sourceToken?.symbol ?? '',
        coin: (sourceToken && findNativeSourceToken(sourceToken.chainId)?.symbol) ?? '',
      })
    : isStale
      ? strings('quick_buy.get_quote')
      : tradeMode === 'buy'
        ? strings('quick_buy.buy_for', { symbol: target.tokenSymbol, amount: sold })
        : strings('quick_buy.sell_amount', { amount: sold });
  // The button is disabled only if it can neither confirm nor refresh. The arrow function around
  // confirm keeps the press event from arriving as its argument, where PriceImpactConfirmScreen
  // passes the accepted warning.
  return (
    <View style={tw('gap-3')}>
      {isSubmitting ? (
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="text-center">
          {strings('quick_buy.sending')}
        </Text>
      ) : null}
      {isTyping ? <FeeLine /> : null}
      <Button
        size={ButtonSize.Lg}
        isFullWidth
        isLoading={isBusy}
        isDisabled={!canConfirm && !canAskAgain}
        onPress={canAskAgain ? quoting.refresh : () => confirm()}
        testID={IDs.CONFIRM}
      >
        {label}
      </Button>
    </View>
  );
}
