import { type CardAlert, type CardHomeData, FundingStatus } from '@nembra/card-controller';
import {
  BannerAlert,
  Button,
  ButtonRow,
  Figure,
  Icon,
  IconColor,
  IconSize,
  Screen,
  SectionDivider,
  SectionHeader,
  Skeleton,
  Text,
  TextButton,
  TextColor,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useMemo, useRef, useState } from 'react';
import { RefreshControl, View } from 'react-native';
import { useSelector } from 'react-redux';
import { ErrorView } from '~/components/UI/Ramp';
import { describeApprovalUnderWay } from '~/core/Card';
import { EngineHolder } from '~/core/Engine/holder';
import { useRefresh } from '~/hooks/useRefresh';
import { locale, strings, type TextKey } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectIsCardAuthenticated, selectWaitingCardApprovalId } from '~/selectors/cardController';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { getDecimalMark } from '~/util/amounts';
import { describeTime } from '~/util/describeTime';
import { useCardAssetBalances } from '../hooks/useCardAssetBalances';
import { useCardCapabilities } from '../hooks/useCardCapabilities';
import { useCardHomeData } from '../hooks/useCardHomeData';
import { usePriorityToken } from '../hooks/usePriorityToken';
import {
  createAddFundsNavigationDetails,
  createAssetSelectionModalNavigationDetails,
} from '../sheets/navigationDetails';
import { CardHomeSelectors as ids } from '../testIds';
import { CardTransactionRow } from '../transactions/CardTransactionRow';
import { useCardTransactions } from '../transactions/useCardTransactions';
import { getAssetBalanceKey } from '../util/fundingTokens';
import { CardArrival } from './CardArrival';
import { nameOfAsset } from './CardAssetItem';
import { CardPanel } from './CardPanel';
import { CardRows } from './CardRows';

const { CARD, MONEY } = RouteNames;
const RECENT = 3;

/** Shows the card: what it can spend, from which token, and its settings. */
export function CardHomeView() {
  const tw = useTailwind();
  const navigation = useNavigation<NavigationReference & { goBack(): void }>();
  const { data, isOld, hasFailed, readAt, isAuthenticated, retry } = useCardHomeData();
  const { isRefreshing, refresh } = useRefresh(retry);
  const capabilities = useCardCapabilities();
  const isByAccount = capabilities?.authMethod === 'siwe';
  const isUnused = data?.actions.some(({ type }) => type === 'enable_card') === true;
  // The home is drawn again when an approval begins or ends.
  const isWaiting = useSelector(selectWaitingCardApprovalId) !== undefined;
  const waiting = isUnused && isWaiting ? describeApprovalUnderWay() : undefined;
  const canAdd = data?.actions.some(({ type }) => type === 'add_funds') === true;
  const canRaise =
    data && isAuthenticated && (canAdd || (isUnused && !isByAccount && !waiting)) && isLimitLacking(data);
  const canEnable = isUnused && !waiting && !canRaise;

  const raiseLimit = () =>
    navigation.navigate(capabilities?.supportsFundingLimits ? CARD.SPENDING_LIMIT : CARD.ACCOUNT_LIMIT);
  const enable = () => {
    // A user who signs in with an account may still have to apply.
    if (isByAccount) navigation.navigate(CARD.ONBOARDING.ROOT);
    else navigation.navigate(CARD.SPENDING_LIMIT, { flow: 'enable' });
  };

  const paysFromMoneyAccount = usePriorityToken()?.isMoneyAccountEntry === true;
  const addFunds = () => {
    // Bought tokens would arrive in the wallet, from which this card does not pay.
    if (paysFromMoneyAccount) navigation.navigate(MONEY.MODALS.ROOT, { screen: MONEY.MODALS.ADD_MONEY_SHEET });
    else navigation.navigate(...createAddFundsNavigationDetails());
  };

  return (
    <Screen
      title={strings('card.card_home.title')}
      onBack={navigation.goBack}
      refreshControl={<RefreshControl refreshing={isRefreshing} onRefresh={refresh} />}
      testID={ids.CONTAINER}
      footer={
        data && (canAdd || canRaise || canEnable || !isAuthenticated) ? (
          <ButtonRow>
            {canAdd ? (
              <Button
                size="lg"
                isFullWidth
                variant={isAuthenticated && !canRaise ? 'primary' : 'secondary'}
                onPress={addFunds}
                testID={ids.ADD_FUNDS_BUTTON}
              >
                {strings('card.card_home.add_funds')}
              </Button>
            ) : null}
            {canRaise ? (
              <Button size="lg" isFullWidth onPress={raiseLimit} testID={ids.RAISE_LIMIT_BUTTON}>
                {strings('card.card_home.raise_limit')}
              </Button>
            ) : null}
            {canEnable ? (
              <Button size="lg" isFullWidth onPress={enable} testID={ids.ENABLE_CARD_BUTTON}>
                {strings(isByAccount ? 'card.card_home.go_on' : 'card.card_home.enable')}
              </Button>
            ) : null}
            {isAuthenticated ? null : (
              <Button
                size="lg"
                isFullWidth
                onPress={() => navigation.navigate(CARD.AUTHENTICATION)}
                testID={ids.SIGN_IN_BUTTON}
              >
                {strings('card.card_home.sign_in')}
              </Button>
            )}
          </ButtonRow>
        ) : undefined
      }
    >
      {data ? (
        <>
          <Spendable />
          {isOld ? (
            <BannerAlert
              severity="warning"
              twClassName="mb-4"
              title={strings('card.card_home.old_title')}
              description={readAt ? strings('card.card_home.old_text', { time: describeTime(readAt) }) : undefined}
              actionButtonLabel={strings('card.try_again')}
              actionButtonOnPress={() => void refresh()}
              testID={ids.OLD_DATA}
            />
          ) : null}
          {waiting ? (
            <BannerAlert severity="info" twClassName="mb-4" title={waiting} testID={ids.WAITING_APPROVAL} />
          ) : null}
          {data.card ? (
            <CardArrival type={data.card.type}>
              <CardPanel card={data.card} />
            </CardArrival>
          ) : isAuthenticated && data.alerts.length === 0 ? (
            <BannerAlert severity="info" title={strings('card.card_home.no_card')} testID={ids.NO_CARD} />
          ) : null}
          <Alerts data={data} onRaiseLimit={canRaise ? undefined : raiseLimit} />
          <Recent />
          <View style={tw('pt-4')}>
            <SectionDivider />
            <CardRows data={data} />
          </View>
        </>
      ) : hasFailed ? (
        <ErrorView
          title={strings('card.card_home.failed')}
          description={strings('card.card_home.failed_text')}
          ctaOnPress={() => void retry()}
          testID={ids.RETRY_BUTTON}
        />
      ) : (
        <View style={tw('gap-4')}>
          <Skeleton height={64} width={220} />
          <Skeleton height={24} width={200} />
          <Skeleton height={230} />
          <Skeleton height={40} />
          <Skeleton height={40} />
        </View>
      )}
    </Screen>
  );
}

/** Whether the limit is nearly or entirely used up, so that more money in the account would not help. */
function isLimitLacking({ alerts, primaryFundingAsset: asset }: CardHomeData): boolean {
  if (!asset || Number(asset.spendableBalance) < Number(asset.spendingCap)) return false;
  const isUsedUp = asset.spendingCap !== '' && Number(asset.spendingCap) === 0;
  return isUsedUp || alerts.some(({ type }) => type === 'close_to_spending_limit');
}

/** Shows how much the next purchases can cost, and which token pays for them. */
function Spendable() {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const isHidden = useSelector(selectPrivacyMode);
  const isAuthenticated = useSelector(selectIsCardAuthenticated);
  const token = usePriorityToken();
  // The remaining limit counts, not only the account's balance.
  const balances = useCardAssetBalances(
    useMemo(() => (token ? [{ ...token, fundingStatus: FundingStatus.Limited }] : []), [token]),
  );
  // For a signed-out user the data come from the chain alone, which does not show other sources of funds.
  if (!token || (!isAuthenticated && token.fundingStatus === FundingStatus.NotEnabled)) return null;
  const balance = balances.get(getAssetBalanceKey(token));
  const isUnknown = !balance || balance.isUnknown;
  const [amount = '', unit] = balance?.balanceFormatted.split(' ') ?? [];
  return (
    <View style={tw('pb-6')}>
      {isUnknown ? (
        <Text variant="display-md" color={TextColor.TextAlternative} testID={ids.BALANCE}>
          {strings('card.unknown_balance')}
        </Text>
      ) : balance.balanceFiat ? (
        <Figure
          amount={balance.balanceFiat}
          decimalMark={getDecimalMark(locale)}
          isHidden={isHidden}
          testID={ids.BALANCE}
        />
      ) : (
        <Figure amount={amount} unit={unit} isHidden={isHidden} testID={ids.BALANCE} />
      )}
      <View style={tw('flex-row flex-wrap items-center gap-x-1')}>
        <Text color={TextColor.TextAlternative}>{strings('card.card_home.to_spend')}</Text>
        <TextButton
          endIconName="ArrowDown"
          onPress={() => navigate(...createAssetSelectionModalNavigationDetails())}
          testID={ids.FUNDING_SOURCE}
        >
          {nameOfAsset(token)}
        </TextButton>
      </View>
    </View>
  );
}

const ALERTS: Record<CardAlert['type'], { title: TextKey; text: TextKey }> = {
  kyc_pending: { title: 'card.alerts.kyc_pending', text: 'card.alerts.kyc_pending_text' },
  card_provisioning: { title: 'card.alerts.card_provisioning', text: 'card.alerts.card_provisioning_text' },
  close_to_spending_limit: { title: 'card.alerts.close_to_limit', text: 'card.alerts.close_to_limit_text' },
};

/** `onRaiseLimit` is set while no other button on the screen leads to the limit. */
function Alerts({ data: { alerts }, onRaiseLimit }: { data: CardHomeData; onRaiseLimit: (() => void) | undefined }) {
  const tw = useTailwind();
  const [dismissed, setDismissed] = useState<readonly string[]>([]);
  const shown = alerts.filter(({ type }) => !dismissed.includes(type));
  if (shown.length === 0) return null;
  return (
    <View style={tw('gap-3 pt-4')}>
      {shown.map(({ type, dismissable, action }) => (
        <BannerAlert
          key={type}
          severity={type === 'close_to_spending_limit' ? 'warning' : 'info'}
          title={strings(ALERTS[type].title)}
          description={strings(ALERTS[type].text)}
          actionButtonLabel={action && onRaiseLimit && strings('card.card_home.raise_limit')}
          actionButtonOnPress={onRaiseLimit}
          onClose={dismissable ? () => setDismissed([...dismissed, type]) : undefined}
          testID={`card-alert-${type}`}
        />
      ))}
    </View>
  );
}

/** Shows the latest payments. */
function Recent() {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const { transactions, data, error, refetch, isOffered } = useCardTransactions();
  const newest = data && (transactions[0]?.id ?? '');
  const known = useRef(newest);
  useEffect(() => {
    // A new purchase has lowered the remaining amount, so it is read again.
    if (known.current !== undefined && newest !== undefined && known.current !== newest) {
      void EngineHolder.context.CardController.fetchCardHomeData({ force: true });
    }
    known.current = newest;
  }, [newest]);
  if (!isOffered) return null;
  return (
    <View style={tw('pt-4')}>
      <SectionHeader
        title={strings('card.transactions.recent')}
        endAccessory={
          transactions.length > 0 ? (
            <TextButton onPress={() => navigate(CARD.TRANSACTIONS)} testID={ids.VIEW_ALL}>
              {strings('card.transactions.view_all')}
            </TextButton>
          ) : undefined
        }
      />
      {transactions.slice(0, RECENT).map((transaction) => (
        <CardTransactionRow key={transaction.id} transaction={transaction} />
      ))}
      {error && !data ? (
        <View style={tw('flex-row items-center gap-2 py-2')}>
          <Icon name="Danger" size={IconSize.Sm} color={IconColor.IconAlternative} />
          <Text color={TextColor.TextAlternative} twClassName="flex-1">
            {strings('card.transactions.failed')}
          </Text>
          <TextButton onPress={() => void refetch()}>{strings('card.try_again')}</TextButton>
        </View>
      ) : data ? (
        transactions.length === 0 ? (
          <Text color={TextColor.TextAlternative}>{strings('card.transactions.empty')}</Text>
        ) : null
      ) : (
        <Skeleton height={40} />
      )}
    </View>
  );
}
