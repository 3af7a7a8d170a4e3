/*
 * Shows the money account's balance with its yearly rate below, each with a press that opens an
 * explaining sheet. The balance arrives through props, whereas Apy reads the rate from useVaultApy
 * itself, so either part can be loading or absent without hiding the other. Both presses go
 * through `explain`, which reports the tooltip before opening the sheet.
 */
import {
  ButtonIcon,
  Figure,
  FontWeight,
  IconColor,
  IconSize,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { moneyFormatBalance } from '~/util/money';
import {
  COMPONENT_NAMES,
  MONEY_TOOLTIP_NAMES,
  MONEY_TOOLTIP_TYPES,
  SCREEN_NAMES,
  useMoneyAnalytics,
} from '../analytics';
import { openMoneySheet } from '../navigation';
import type { MoneyBalance } from '../queries/useMoneyBalance';
import { useVaultApy } from '../queries/useVaultApy';
import { MoneyBalanceSummaryTestIds as ids } from '../testIds';

const { APY_INFO_SHEET, BALANCE_INFO_SHEET } = RouteNames.MONEY.MODALS;

/** The balance and its yearly rate. */
export function MoneyBalanceSummary({ hasAccount, ...money }: MoneyBalance & { hasAccount: boolean }) {
  const tw = useTailwind();
  const { trackTooltipClicked } = useMoneyAnalytics({ screenName: SCREEN_NAMES.MONEY_HOME });
  // Returns a handler, so nothing is tracked or opened during render. The sheet type admits just
  // the two info sheets used here.
  const explain = (tooltip: string, sheet: typeof APY_INFO_SHEET | typeof BALANCE_INFO_SHEET) => () => {
    trackTooltipClicked({
      tooltip_name: tooltip,
      tooltip_type: MONEY_TOOLTIP_TYPES.INFO,
      component_name: COMPONENT_NAMES.MONEY_BALANCE_SUMMARY,
    });
    openMoneySheet(sheet);
  };
  return (
    <View style={tw('gap-2 pb-8')} testID={ids.CONTAINER}>
      <Balance
        {...money}
        hasAccount={hasAccount}
        onPress={explain(MONEY_TOOLTIP_NAMES.MONEY_BALANCE, BALANCE_INFO_SHEET)}
      />
      <Apy onExplain={explain(MONEY_TOOLTIP_NAMES.APY, APY_INFO_SHEET)} />
    </View>
  );
}

type BalanceProps = MoneyBalance & { hasAccount: boolean; onPress: () => void };

/**
 * The order of the checks sets the priority: no account, then a known balance, then loading, then
 * unavailable. A missing account therefore shows the preparing text even if the query is still
 * loading.
 */
function Balance({ balance, isOld, isLoading, hasAccount, onPress }: BalanceProps) {
  const tw = useTailwind();
  const isHidden = useSelector(selectPrivacyMode);
  if (!hasAccount) {
    return (
      <View style={tw('min-h-16 justify-center')} testID={ids.BALANCE_NO_ACCOUNT}>
        <Text variant={TextVariant.HeadingMd} color={TextColor.TextAlternative}>
          {strings('money.preparing')}
        </Text>
      </View>
    );
  }
  // Tested before isLoading so that a balance already at hand stays visible during a reload
  // instead of giving way to the skeleton. An old balance is still shown, but in the alternative
  // text color.
  if (balance) {
    return (
      <Touchable
        onPress={onPress}
        accessibilityHint={strings('money.balance_about')}
        pressedStyle={tw('opacity-50')}
        testID={ids.BALANCE_PRESSABLE}
      >
        <Figure
          amount={moneyFormatBalance(balance)}
          isHidden={isHidden}
          color={isOld ? TextColor.TextAlternative : TextColor.TextDefault}
          testID={ids.BALANCE}
        />
      </Touchable>
    );
  }
  // The skeleton's height of 64 equals min-h-16 on Tailwind's default scale (16 * 4), which the
  // text states use, so the rate below keeps its place when loading ends without a balance.
  if (isLoading) return <Skeleton height={64} width={220} />;
  return (
    <View style={tw('min-h-16 justify-center')} testID={ids.BALANCE_UNAVAILABLE}>
      <Text variant={TextVariant.HeadingMd} color={TextColor.TextAlternative}>
        {strings('money.balance_unavailable')}
      </Text>
    </View>
  );
}

/**
 * Unlike the balance, a rate that is missing after loading gets no message: the whole row
 * disappears, including its info button.
 */
function Apy({ onExplain }: { onExplain: () => void }) {
  const tw = useTailwind();
  const { apyText, isLoading } = useVaultApy();
  if (isLoading) return <Skeleton height={24} width={150} />;
  if (!apyText) return null;
  return (
    <View style={tw('flex-row flex-wrap items-center gap-x-1')}>
      <Text color={TextColor.TextAlternative}>{strings('money.earning')}</Text>
      <Text color={TextColor.SuccessDefault} fontWeight={FontWeight.Medium} testID={ids.APY}>
        {strings('money.apy', { apy: apyText })}
      </Text>
      <ButtonIcon
        iconName="Info"
        size="sm"
        iconProps={{ size: IconSize.Md, color: IconColor.IconAlternative }}
        accessibilityLabel={strings('money.apy_about')}
        onPress={onExplain}
        testID={ids.APY_INFO_BUTTON}
      />
    </View>
  );
}
