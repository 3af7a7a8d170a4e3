import {
  FontWeight,
  HelpText,
  HelpTextSeverity,
  Icon,
  IconColor,
  maskOf,
  Screen,
  SensitiveTextLength,
  Text,
  TextColor,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { formatTokenQuantity, fromTokenMinimalUnit } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { BigNumber } from 'bignumber.js';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { AmountFigure, AmountKeyboard, BalanceRuler, percentAmounts } from '~/components/UI/AmountEntry';
import { locale, strings } from '~/locales/i18n';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { formatFiat, getPercentOf } from '~/util/amounts';
import type { EarnToken } from '../earnTokens/types';
import type { EarnInputViewAction } from './actions';
import { EarnTokenSelector } from './EarnTokenSelector';
import { FIAT_DECIMALS, SHOWN_DECIMALS } from './earnAmount';
import { EarnInputSelectorsIDs as ids } from './testIds';
import type { useEarnAmountInput } from './useEarnAmountInput';

export type AmountFormProps = {
  title: ReactNode;
  token: EarnToken;
  action: EarnInputViewAction;
  input: ReturnType<typeof useEarnAmountInput>;
  /** The amount that can be used, in smallest units. Undefined until it has been read from the chain. */
  balance?: bigint;
  /** What the account holds, when that is more than `balance`. */
  held?: bigint;
  /** Why the user cannot continue. */
  error?: string;
  /** Why the last press of the button led to nothing. */
  fault?: string | false;
  notices?: readonly (string | false | undefined)[];
  isSubmitting: boolean;
  /** `value` is a fraction of the balance. Without this handler the quick amount buttons are disabled. */
  onQuickAmountPress?(value: number): void;
  onCurrencySwitch(): void;
  onReview(): void;
  children?: ReactNode;
  testID: string;
};

/** Form for the amount to stake, lend or withdraw. */
export function AmountForm({
  title,
  token,
  action,
  input,
  balance,
  held = balance,
  error,
  fault,
  notices = [],
  isSubmitting,
  onQuickAmountPress,
  onCurrencySwitch,
  onReview,
  children,
  testID,
}: AmountFormProps) {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const isHidden = useSelector(selectPrivacyMode);
  const { decimals, symbol } = token;
  const { isFiat, amountTokenMinimalUnit: units, onKeypadChange } = input;
  const typed = isFiat ? input.amountFiat : input.amountToken;
  const isTooMuch = balance !== undefined && units > balance;
  const write = (amount: bigint) =>
    isHidden ? maskOf(SensitiveTextLength.Short) : formatTokenQuantity(fromTokenMinimalUnit(amount, decimals), locale);

  return (
    <Screen
      testID={testID}
      title={title}
      onBack={goBack}
      footer={
        <View style={tw('-mb-6 -mt-4')}>
          {/* Among the notices it could lie below the edge, and the press would seem to have done nothing. */}
          {fault ? (
            <HelpText severity={HelpTextSeverity.Danger} testID={ids.FAULT} twClassName="py-2">
              {fault}
            </HelpText>
          ) : null}
          {balance ? (
            <BalanceRuler
              label={strings('earn_amount.share', { percent: getPercentOf(units, balance), symbol })}
              units={units}
              balance={balance}
              value={strings('earn_amount.left', { amount: write(isTooMuch ? 0n : balance - units) })}
              testID={ids.LEFT}
            />
          ) : null}
          <AmountKeyboard
            value={typed === '0' ? '' : typed}
            decimals={isFiat ? FIAT_DECIMALS : Math.min(SHOWN_DECIMALS, decimals)}
            onChange={onKeypadChange}
            quickAmounts={percentAmounts(
              balance && onQuickAmountPress ? (percent) => onQuickAmountPress(percent / 100) : undefined,
            )}
            amountError={error}
            submitLabel={strings('earn_amount.review')}
            submitDisabled={units === 0n}
            isSubmitting={isSubmitting}
            onSubmit={onReview}
          />
        </View>
      }
    >
      <View style={tw('grow gap-2 pb-2')}>
        <FigureAndSwitch input={input} token={token} hasError={isTooMuch} onCurrencySwitch={onCurrencySwitch} />
        <EarnTokenSelector
          token={token}
          action={action}
          balance={held === undefined ? '—' : `${write(held)} ${symbol}`}
        />
        {children}
        {notices.map((notice) =>
          notice ? (
            <HelpText key={notice} testID={ids.NOTICE} color={TextColor.TextAlternative}>
              {notice}
            </HelpText>
          ) : null,
        )}
      </View>
    </Screen>
  );
}

type FigureProps = Pick<AmountFormProps, 'input' | 'token' | 'onCurrencySwitch'> & { hasError: boolean };

function FigureAndSwitch({ input, token, hasError, onCurrencySwitch }: FigureProps) {
  const tw = useTailwind();
  const currency = useSelector(selectCurrentCurrency);
  const { isFiat, amountFiat, amountToken } = input;
  const typed = isFiat ? amountFiat : amountToken;
  const other = isFiat
    ? `${formatTokenQuantity(amountToken, locale)} ${token.symbol}`
    : formatFiat(new BigNumber(amountFiat), currency, FIAT_DECIMALS);
  return (
    <>
      <AmountFigure
        text={typed === '0' ? '' : typed}
        unit={isFiat ? currency.toUpperCase() : token.symbol}
        hasError={hasError}
      />
      {token.tokenFiatRate > 0 ? (
        <Touchable
          testID={ids.CURRENCY_SWITCH}
          accessibilityHint={strings('earn_amount.switch_unit')}
          onPress={onCurrencySwitch}
          style={tw('min-h-11 flex-row items-center gap-2 self-start rounded-lg bg-section px-3')}
          pressedStyle={tw('bg-muted-pressed')}
        >
          <Text fontWeight={FontWeight.Medium} twClassName="shrink">
            {other}
          </Text>
          <Icon name="SwapVertical" color={IconColor.IconAlternative} />
        </Touchable>
      ) : null}
    </>
  );
}
