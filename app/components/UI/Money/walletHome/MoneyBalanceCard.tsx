import {
  Button,
  ButtonIcon,
  FontWeight,
  IconColor,
  IconSize,
  SensitiveText,
  SensitiveTextLength,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { useMoneyAccountInfo } from '~/components/UI/MoneyAccount';
import { KUSD_TOKEN } from '~/constants/kusd';
import { strings, type TextKey } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { moneyFormatBalance } from '~/util/money';
import {
  COMPONENT_NAMES,
  MONEY_BUTTON_INTENTS,
  MONEY_BUTTON_TYPES,
  MONEY_TOOLTIP_NAMES,
  MONEY_TOOLTIP_TYPES,
  SCREEN_NAMES,
  useMoneyAnalytics,
} from '../analytics';
import { useStartDeposit } from '../deposit/useStartDeposit';
import { openMoneySheet, openMoneyTab } from '../navigation';
import {
  MoneyPostOnboardingRedirectType,
  selectIsMoneyOnboardingDue,
} from '../onboarding/redirectToOnboardingIfNeeded';
import { type MoneyBalance, useMoneyBalance } from '../queries/useMoneyBalance';
import { MoneyBalanceCardTestIds as ids } from '../testIds';
import { MoneyApyTag } from './MoneyApyTag';

const HEIGHT = 82;
const RADIUS = 12;

/** The money account on the wallet's home: its balance and rate. A press opens it. */
export function MoneyBalanceCard() {
  const tw = useTailwind();
  const isStacked = useIsTextEnlarged();
  const money = useMoneyBalance();
  const { hasMoneyAccount } = useMoneyAccountInfo();
  const { trackSurfaceClicked, trackTooltipClicked } = useMoneyAnalytics({ screenName: SCREEN_NAMES.WALLET_HOME });
  const isFunded = money.balance?.isGreaterThan(0) === true;

  const open = () => {
    trackSurfaceClicked({
      component_name: COMPONENT_NAMES.MONEY_BALANCE_CARD,
      redirect_target: SCREEN_NAMES.MONEY_HOME,
    });
    openMoneyTab('balance_card');
  };
  const explain = () => {
    trackTooltipClicked({
      tooltip_name: MONEY_TOOLTIP_NAMES.MONEY_BALANCE,
      tooltip_type: MONEY_TOOLTIP_TYPES.INFO,
      component_name: COMPONENT_NAMES.MONEY_BALANCE_CARD,
    });
    openMoneySheet(RouteNames.MONEY.MODALS.BALANCE_INFO_SHEET);
  };
  return (
    <View
      style={[
        tw('gap-3 overflow-hidden bg-section px-4 py-2', !isStacked && 'flex-row items-center'),
        { minHeight: HEIGHT, borderRadius: RADIUS },
      ]}
      testID={getContainerId(money, isFunded)}
    >
      {/* Outside the card's button: a screen reader cannot reach a button inside another one. */}
      <Touchable
        onPress={open}
        accessibilityLabel={strings('money.balance_card.open')}
        style={StyleSheet.absoluteFill}
        pressedStyle={tw('bg-background-muted-pressed')}
        testID="money-balance-card-open"
      />
      <View style={tw('gap-0.5', !isStacked && 'flex-1')} pointerEvents="box-none">
        <View style={tw('flex-row items-center gap-1.5')} pointerEvents="box-none">
          <View pointerEvents="none">
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} testID={ids.LABEL}>
              {strings('money.balance_card.label')}
            </Text>
          </View>
          <ButtonIcon
            iconName="Info"
            size="sm"
            iconProps={{ size: IconSize.Sm, color: IconColor.IconAlternative }}
            accessibilityLabel={strings('money.balance_card.info')}
            onPress={explain}
            testID={ids.INFO_BUTTON}
          />
          <View pointerEvents="none">
            <MoneyApyTag testID={ids.APY_TAG} skeletonTestID={ids.APY_TAG_SKELETON} />
          </View>
        </View>
        <Balance {...money} isPreparing={!hasMoneyAccount} isFunded={isFunded} />
      </View>
      <AddButton isFunded={isFunded} />
    </View>
  );
}

function getContainerId({ hasFailed, isUnavailable }: MoneyBalance, isFunded: boolean): string {
  if (hasFailed) return ids.ERROR_CONTAINER;
  if (isUnavailable) return ids.UNAVAILABLE_CONTAINER;
  return isFunded ? ids.FUNDED_CONTAINER : ids.EMPTY_CONTAINER;
}

type BalanceProps = MoneyBalance & { isPreparing: boolean; isFunded: boolean };

function Balance({ balance, isLoading, hasFailed, isUnavailable, isPreparing, isFunded, refetch }: BalanceProps) {
  const tw = useTailwind();
  const isHidden = useSelector(selectPrivacyMode);
  const quiet = (text: string, testID?: string): ReactNode => (
    <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} testID={testID}>
      {text}
    </Text>
  );
  if (isPreparing || isLoading) return <Skeleton height={24} width={100} testID={ids.BALANCE_SKELETON} />;
  if (hasFailed) {
    return (
      <View style={tw('flex-row items-center gap-2')} pointerEvents="box-none" testID={ids.BALANCE_ERROR}>
        {quiet(strings('money.balance_unavailable'))}
        <ButtonIcon
          iconName="Refresh"
          size="sm"
          accessibilityLabel={strings('money.balance_retry')}
          onPress={() => void refetch()}
          testID={ids.BALANCE_RETRY}
        />
      </View>
    );
  }
  if (isUnavailable || !balance) return quiet(strings('money.balance_unavailable'), ids.BALANCE_UNAVAILABLE);
  return (
    <View style={tw('flex-row items-baseline gap-1.5')} pointerEvents="none">
      <SensitiveText
        isHidden={isHidden}
        length={SensitiveTextLength.Medium}
        variant={TextVariant.HeadingMd}
        numberOfLines={1}
        testID={ids.BALANCE}
      >
        {moneyFormatBalance(balance)}
      </SensitiveText>
      {isFunded ? (
        <Text
          variant={TextVariant.BodySm}
          fontWeight={FontWeight.Medium}
          color={TextColor.TextAlternative}
          testID={ids.CURRENCY_SUFFIX}
        >
          {KUSD_TOKEN.symbol}
        </Text>
      ) : null}
    </View>
  );
}

function AddButton({ isFunded }: { isFunded: boolean }) {
  const { navigate } = useNavigation<NavigationReference>();
  const isOnboardingDue = useSelector(selectIsMoneyOnboardingDue);
  const { trackButtonClicked } = useMoneyAnalytics({ componentName: COMPONENT_NAMES.MONEY_BALANCE_CARD });
  const startDeposit = useStartDeposit();
  const isFirst = isOnboardingDue && !isFunded;
  const label: TextKey = isFirst ? 'money.balance_card.get_started' : 'money.balance_card.add';

  const add = () => {
    trackButtonClicked({
      button_type: MONEY_BUTTON_TYPES.TEXT,
      button_intent: isOnboardingDue ? MONEY_BUTTON_INTENTS.GO_TO_MONEY_ONBOARDING : MONEY_BUTTON_INTENTS.ADD_MONEY,
      label_key: label,
      redirect_target: isOnboardingDue ? SCREEN_NAMES.MONEY_ONBOARDING : SCREEN_NAMES.MONEY_DEPOSIT,
    });
    if (isOnboardingDue) {
      navigate(RouteNames.MONEY.ONBOARDING, {
        postOnboardingRedirect: { type: MoneyPostOnboardingRedirectType.DEPOSIT },
      });
    } else void startDeposit(undefined, { message: '[MoneyBalanceCard] Failed to initiate deposit' });
  };
  return (
    <Button
      size="sm"
      variant="secondary"
      twClassName="bg-default"
      accessibilityLabel={isFirst ? undefined : strings('money.balance_card.add_label')}
      onPress={add}
      testID={isFirst ? ids.GET_STARTED_BUTTON : ids.ADD_BUTTON}
    >
      {strings(label)}
    </Button>
  );
}
