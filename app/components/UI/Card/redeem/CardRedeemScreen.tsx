import {
  BannerAlert,
  Button,
  ButtonIcon,
  Figure,
  FontFamily,
  HelpText,
  HelpTextSeverity,
  KeyValueRow,
  maskOf,
  Screen,
  SensitiveTextLength,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { formatTokenQuantity, renderShortAddress } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { BigNumber } from 'bignumber.js';
import { useEffect } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { ErrorView } from '~/components/UI/Ramp';
import { locale, strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectCardHomeData } from '~/selectors/cardController';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { isMoneyAccountEntry, moneyFormatUsd } from '~/util/money';
import { cardQueries } from '../queries/cardQueries';
import { getCardProviderErrorMessage } from '../signIn/getCardProviderErrorMessage';
import { CashbackSelectors, CreditRedeemSelectors } from '../testIds';
import { createCreditBalanceNavigationDetails, createCreditRefundNavigationDetails } from './navigationDetails';
import { type PayoutMode, usePayout } from './usePayout';

const { CARD } = RouteNames;

const MODES = {
  cashback: {
    ids: { ...CashbackSelectors, REFUND_INFO_BUTTON: undefined },
    estimation: cardQueries.cashback.withdrawEstimationOptions,
  },
  credit: { ids: CreditRedeemSelectors, estimation: cardQueries.credit.withdrawEstimationOptions },
} as const;

/** Shows what the issuer owes the user, and pays it out. */
export function CardRedeemScreen({ mode }: { mode: PayoutMode }) {
  const tw = useTailwind();
  const { goBack, navigate } = useNavigation<NavigationReference>();
  const { ids, estimation: estimationOptions } = MODES[mode];
  const isHidden = useSelector(selectPrivacyMode);
  const { wallet, redeem, isBusy, isUnconfirmed, failure } = usePayout(mode);
  const estimation = useQuery(estimationOptions());
  const destination = useSelector(selectCardHomeData)?.fundingAssets[0];
  const { data, error, refetch } = wallet;
  const { data: terms, refetch: estimate } = estimation;
  const isDue = data !== undefined && Number(data.balance) > 0;
  useEffect(() => {
    if (isDue) void estimate();
  }, [isDue, estimate]);

  // The issuer pays into the money account in its shares.
  const isToMoneyAccount =
    destination !== undefined && isMoneyAccountEntry({ ...destination, caipChainId: destination.chainId });
  const write = (amount: string) => `${formatTokenQuantity(amount, locale, 6)} ${data?.currency ?? ''}`;
  const isTooLittle = isDue && terms?.minimumAmount !== undefined && Number(data.balance) < Number(terms.minimumAmount);
  const hasNoPlace = destination === undefined;
  const writeReceived = (amount: string) => {
    const received = BigNumber.max(0, new BigNumber(amount).minus(terms?.fee ?? 0));
    return isToMoneyAccount ? moneyFormatUsd(received) : write(received.toFixed());
  };

  return (
    <Screen
      title={strings(`card.redeem.${mode}`)}
      onBack={goBack}
      testID={ids.CONTAINER}
      footer={
        data ? (
          <>
            {isUnconfirmed ? (
              <HelpText severity={HelpTextSeverity.Warning} showIcon>
                {strings('card.redeem.unconfirmed')}
              </HelpText>
            ) : failure ? (
              <HelpText severity={HelpTextSeverity.Danger} showIcon>
                {failure}
              </HelpText>
            ) : null}
            <Button
              size="lg"
              isFullWidth
              isDisabled={!data.isWithdrawable || !isDue || isTooLittle || hasNoPlace || !terms}
              isLoading={isBusy || isUnconfirmed}
              onPress={() =>
                void redeem(data.balance, (amount) => strings('card.redeem.done', { amount: writeReceived(amount) }))
              }
              testID={ids.WITHDRAW_BUTTON}
            >
              {strings('card.redeem.withdraw')}
            </Button>
          </>
        ) : undefined
      }
    >
      {data ? (
        <>
          <Figure
            amount={formatTokenQuantity(data.balance, locale, 6)}
            unit={data.currency}
            isHidden={isHidden}
            testID={ids.BALANCE_TITLE}
          />
          <View style={tw('flex-row items-center gap-1 pb-6')}>
            <Text color={TextColor.TextAlternative} twClassName="shrink">
              {strings(`card.redeem.${mode}_text`)}
            </Text>
            {mode === 'credit' ? (
              <ButtonIcon
                iconName="Info"
                accessibilityLabel={strings('card.redeem.balance_info')}
                onPress={() => navigate(...createCreditBalanceNavigationDetails())}
                testID="credit-redeem-balance-info-button"
              />
            ) : null}
          </View>
          {hasNoPlace ? (
            <BannerAlert
              severity="warning"
              twClassName="mb-4"
              title={strings('card.redeem.no_wallet')}
              description={strings('card.redeem.no_wallet_text')}
              actionButtonLabel={strings('card.card_home.enable')}
              actionButtonOnPress={() => navigate(CARD.SPENDING_LIMIT, { flow: 'enable' })}
              testID={ids.FUNDING_WARNING}
            />
          ) : null}
          <View testID={ids.DETAILS_CARD}>
            {destination ? (
              <KeyValueRow
                keyLabel={strings('card.redeem.to')}
                value={isToMoneyAccount ? strings('card.money_account') : renderShortAddress(destination.walletAddress)}
                valueTextProps={
                  isToMoneyAccount ? undefined : { fontFamily: FontFamily.Mono, variant: TextVariant.BodySm }
                }
                testID={ids.TO_ROW}
              />
            ) : null}
            {isDue ? (
              terms ? (
                <>
                  <KeyValueRow keyLabel={strings('card.redeem.fee')} value={write(terms.fee)} />
                  <KeyValueRow
                    keyLabel={strings('card.redeem.receive')}
                    value={isHidden ? maskOf(SensitiveTextLength.Short) : writeReceived(data.balance)}
                  />
                </>
              ) : estimation.error ? (
                <ErrorView
                  title={strings('card.redeem.failed')}
                  description={getCardProviderErrorMessage(estimation.error)}
                  ctaOnPress={() => void estimate()}
                />
              ) : (
                <Skeleton height={40} />
              )
            ) : null}
          </View>
          {isTooLittle ? (
            <Text color={TextColor.TextAlternative} twClassName="pt-2">
              {strings('card.redeem.minimum', { amount: write(terms?.minimumAmount ?? '0') })}
            </Text>
          ) : null}
          {mode === 'credit' ? (
            <Button
              variant="tertiary"
              startIconName="Info"
              twClassName="mt-2 self-start"
              onPress={() => navigate(...createCreditRefundNavigationDetails())}
              testID={ids.REFUND_INFO_BUTTON}
            >
              {strings('card.redeem.refund_info')}
            </Button>
          ) : null}
        </>
      ) : error ? (
        <ErrorView
          title={strings('card.redeem.failed')}
          description={getCardProviderErrorMessage(error)}
          ctaOnPress={() => void refetch()}
        />
      ) : (
        <View style={tw('gap-4')}>
          <Skeleton height={64} width={200} />
          <Skeleton height={40} />
        </View>
      )}
    </Screen>
  );
}
