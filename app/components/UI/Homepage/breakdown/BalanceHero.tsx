/*
 * Shows the total as a large figure that can be pressed, the network scope below it, and then one
 * line for a caveat, a greeting or the day's change. The status and total arrive as props, while
 * the currency and privacy mode are read from the store. A press writes the opposite privacy mode
 * to the controller and keeps no copy here, so the new state comes back through the selector.
 * While the status is loading, a skeleton takes the place of everything else.
 */
import {
  Figure,
  FontWeight,
  Icon,
  IconColor,
  IconSize,
  SensitiveText,
  SensitiveTextLength,
  Skeleton,
  Text,
  TextButton,
  TextColor,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { memo } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { locale, strings } from '~/locales/i18n';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { getDecimalMark } from '~/util/amounts';
import { getFormattedAmountChange, getFormattedPercentageChange, getPercentageTextColor } from '~/util/assets';
import { useFormatters } from '~/util/intl';
import { isDeepEqual } from '~/util/isDeepEqual';
import { HomepageBalanceBreakdownTestIds as ids } from '../testIds';
import type { Hero24hDelta } from './computeAggregateHero24hDelta';
import type { BalanceSummary } from './summarizeSlices';
import { TotalScope } from './TotalScope';
import type { Caveat } from './useCaveat';

/**
 * The memo compares these props with isDeepEqual instead of by reference, so a delta or caveat
 * object that is rebuilt with the same content need not cause a render.
 */
export type BalanceHeroProps = Pick<BalanceSummary, 'status' | 'totalFiat'> & {
  delta?: Hero24hDelta;
  caveat?: Caveat;
  /**
   * Mutes the colour of the total even when the status is ready.
   */
  isOld: boolean;
  /**
   * Replaces the day's change with a greeting. A caveat takes precedence, and in privacy mode the
   * greeting is left out because it would reveal that the wallet holds nothing.
   */
  isEmpty: boolean;
  /**
   * Reached only through a caveat whose canRetry is set.
   */
  onRetry: () => void;
};

/** The total, and below it the day's change or a warning that the total may be wrong. A press hides all amounts. */
export const BalanceHero = memo(function BalanceHero({
  status,
  totalFiat,
  delta,
  caveat,
  isOld,
  isEmpty,
  onRetry,
}: BalanceHeroProps) {
  const tw = useTailwind();
  const { formatCurrencyWithMinThreshold } = useFormatters();
  const currency = useSelector(selectCurrentCurrency);
  const isHidden = useSelector(selectPrivacyMode);

  // This return has to stay below the hooks, because React needs the same hooks in the same order
  // on every render.
  if (status === 'loading') {
    return (
      <View testID={ids.HERO_SKELETON} accessible accessibilityLabel={strings('homepage.loading')} style={tw('gap-3')}>
        <Skeleton height={64} width={248} />
        <Skeleton height={24} width={186} />
      </View>
    );
  }

  // An error has no usable total, so a dash is shown instead of a misleading 0. A partial total is
  // still formatted as an amount, and only its muted colour and the line below set it apart from a
  // complete one.
  const amount = status === 'error' ? '—' : formatCurrencyWithMinThreshold(totalFiat, currency);
  return (
    <View testID={ids.HERO} style={tw('gap-3')}>
      <Touchable
        onPress={() => EngineHolder.context.PreferencesController.setPrivacyMode(!isHidden)}
        accessibilityLabel={isHidden ? strings('homepage.total_hidden') : strings('homepage.total', { amount })}
        accessibilityHint={isHidden ? strings('homepage.show_amounts') : strings('homepage.hide_amounts')}
        style={tw('rounded-lg')}
        pressedStyle={tw('opacity-50')}
      >
        <Figure
          amount={amount}
          decimalMark={getDecimalMark(locale)}
          color={isOld || status !== 'ready' ? TextColor.TextAlternative : TextColor.TextDefault}
          isHidden={isHidden}
          testID={ids.HERO_CONTENT}
        />
      </Touchable>
      <TotalScope />
      <View style={tw('min-h-6')}>
        {caveat ? (
          <CaveatLine {...caveat} onRetry={onRetry} />
        ) : isEmpty && !isHidden ? (
          <Text color={TextColor.TextAlternative}>{strings('homepage.wallet_ready')}</Text>
        ) : (
          delta && <ChangeLine {...delta} currency={currency} isHidden={isHidden} />
        )}
      </View>
    </View>
  );
}, isDeepEqual);

/**
 * The amount and the percentage share one colour, chosen from the amount after rounding to cents.
 * A move of 0.004 is therefore passed on as 0 and not as a gain.
 */
function ChangeLine({ amount, percent, currency, isHidden }: Hero24hDelta & { currency: string; isHidden: boolean }) {
  // The tiny moves of stablecoins would show a loss of "-$0.00", with a meaningless percentage.
  const shownAmount = Math.round(amount * 100) / 100;
  // The percentage is a fraction, so the limit of 0.0001 is 0.01 %. A change of 0.00005 is left
  // out, while an exact 0 is still shown. When the value a day ago was zero, percent is undefined
  // and the amount stands alone.
  const hasPercent = percent !== undefined && (percent === 0 || Math.abs(percent) >= 0.0001);
  // In privacy mode even the colour would reveal a gain or loss.
  const color = getPercentageTextColor(isHidden || (percent !== undefined && !hasPercent), shownAmount);
  return (
    <Text color={TextColor.TextAlternative}>
      <SensitiveText
        color={color}
        isHidden={isHidden}
        length={SensitiveTextLength.Medium}
        testID={ids.HERO_DELTA_AMOUNT}
      >
        {getFormattedAmountChange(shownAmount, currency)}
      </SensitiveText>
      {isHidden || !hasPercent ? null : (
        <Text color={color} testID={ids.HERO_DELTA_PERCENT}>
          {getFormattedPercentageChange(percent * 100, locale)}
        </Text>
      )}{' '}
      <Text color={TextColor.TextAlternative} testID={ids.HERO_PERIOD}>
        {strings('homepage.today')}
      </Text>
    </Text>
  );
}

function CaveatLine({ iconName, text, canRetry, onRetry }: Caveat & { onRetry: () => void }) {
  const tw = useTailwind();
  // Only the Info icon is muted. The Danger, Offline and Clock caveats all get the warning colour,
  // and so would a new icon name.
  const color = iconName === 'Info' ? IconColor.IconAlternative : IconColor.WarningDefault;
  return (
    <View testID={ids.HERO_CAVEAT} style={tw('flex-row items-start gap-2')}>
      <View style={tw('h-6 justify-center')}>
        <Icon name={iconName} size={IconSize.Md} color={color} />
      </View>
      <View style={tw('flex-1 flex-row flex-wrap items-center gap-x-2')}>
        <Text role="status" fontWeight={FontWeight.Medium} twClassName="shrink">
          {text}
        </Text>
        {canRetry ? <TextButton onPress={onRetry}>{strings('homepage.try_again')}</TextButton> : null}
      </View>
    </View>
  );
}
