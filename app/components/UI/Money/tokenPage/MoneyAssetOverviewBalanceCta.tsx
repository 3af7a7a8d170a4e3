import {
  ButtonIcon,
  IconColor,
  IconSize,
  SensitiveText,
  SensitiveTextLength,
  Skeleton,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { BigNumber } from 'bignumber.js';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { moneyFormatFiat } from '~/util/money';
import { openMoneySheet } from '../navigation';
import { calculateProjectedEarnings } from '../onboarding/calculateProjectedEarnings';
import { useVaultApy } from '../queries/useVaultApy';
import { MoneyAssetOverviewBalanceCtaTestIds as ids } from '../testIds';

export { MoneyAssetOverviewBalanceCtaTestIds } from '../testIds';

type BalanceCtaProps = {
  /** Value of the balance in the user's currency. */
  worth: number;
  currency: string;
  onPress: () => void;
};

/** Beside a token's balance: what it would earn in the money account, with a button to deposit it. */
export function MoneyAssetOverviewBalanceCta({ worth, currency, onPress }: BalanceCtaProps) {
  const tw = useTailwind();
  const isHidden = useSelector(selectPrivacyMode);
  const { apy, apyText, isLoading } = useVaultApy();
  if (isLoading) return <MoneyAssetOverviewBalanceCtaSkeleton />;
  const earned = apy === undefined ? 0 : calculateProjectedEarnings(worth, apy);
  return (
    <View style={tw('flex-row flex-wrap items-center justify-between gap-x-4')} testID={ids.CONTAINER}>
      {earned >= 0.01 ? (
        <View style={tw('flex-row items-center gap-1')}>
          <SensitiveText
            isHidden={isHidden}
            length={SensitiveTextLength.Short}
            variant={TextVariant.BodySm}
            color={TextColor.SuccessDefault}
            testID={ids.EARNINGS_AMOUNT}
          >
            {strings('money.token_page.earns', { amount: moneyFormatFiat(new BigNumber(earned), currency) })}
          </SensitiveText>
          <ButtonIcon
            iconName="Info"
            size="sm"
            iconProps={{ size: IconSize.Sm, color: IconColor.IconAlternative }}
            accessibilityLabel={strings('money.token_page.about_earnings')}
            onPress={() => openMoneySheet(RouteNames.MONEY.MODALS.EARNINGS_INFO_SHEET, { about: 'estimate' })}
            testID={ids.EARNINGS_TOOLTIP_BUTTON}
          />
        </View>
      ) : (
        <MoneyAssetOverviewBalanceDescription />
      )}
      <TextButton onPress={onPress} twClassName="min-h-11" testID={ids.START_EARNING_BUTTON}>
        {apyText
          ? strings('money.token_page.start_earning', { apy: apyText })
          : strings('money.token_page.start_earning_no_apy')}
      </TextButton>
    </View>
  );
}

export const MoneyAssetOverviewBalanceCtaSkeleton = () => <Skeleton height={44} />;

export const MoneyAssetOverviewBalanceDescription = () => (
  <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
    {strings('money.token_page.description')}
  </Text>
);

export const MoneyAssetOverviewBalanceDescriptionSkeleton = () => <Skeleton height={20} width={180} />;
