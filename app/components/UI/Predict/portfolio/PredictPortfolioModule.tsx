/*
 * Draws the user's total, the result of the open positions, a claim button and a row of actions.
 * The module reads the portfolio once and hands that object to the summary and its claim button,
 * so they show figures from the same render; the actions get only the number of open positions.
 * Presses that move money go through the action guard, for withdrawals inside their own hook. The
 * summary and the single action button are exported and take their data as props, so they can be
 * drawn elsewhere without the module.
 */
import {
  Button,
  ButtonSize,
  Figure,
  Icon,
  type IconName,
  SensitiveText,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import {
  formatPredictUnrealizedPnLStringParts,
  type PredictAnalyticsProperties,
  PredictEventValues,
} from '@nembra/predict-controller';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { MONEY_FLOWS } from '../entry/moneyFlows';
import { usePredictActionGuard } from '../entry/usePredictActionGuard';
import { useIsClaiming } from '../money/useIsClaiming';
import { formatFunds } from '../parts/formatFunds';
import { PredictOfflineState } from '../parts/PredictOfflineState';
import { PREDICT_PORTFOLIO_TEST_IDS as ids } from './testIds';
import { useOpenPositions } from './useOpenPositions';
import { usePredictPortfolio } from './usePredictPortfolio';
import { useWithdrawPress } from './useWithdrawPress';

const { ATTEMPTED_ACTION, ENTRY_POINT, PREDICT_COMPONENT } = PredictEventValues;
/**
 * Sent with deposits from this module, and with claims unless the summary is given another origin.
 */
const analyticsProperties = {
  entryPoint: ENTRY_POINT.HOMEPAGE_BALANCE,
  predictComponent: PREDICT_COMPONENT.PREDICT_PORTFOLIO_MODULE,
};

type Props = { onDepositWalletWithdrawPress?: () => void };
/**
 * Derived from the hook, so a field that is renamed or removed there fails to compile here.
 */
type Portfolio = ReturnType<typeof usePredictPortfolio>;

/** The value of the user's balance and positions, with buttons to deposit and to withdraw. */
export function PredictPortfolioModule({ onDepositWalletWithdrawPress }: Props) {
  const tw = useTailwind();
  // Live updates value open positions at their current bid, and read the positions again every 30
  // seconds while one is open, so the total moves without a refresh.
  const portfolio = usePredictPortfolio({ livePriceUpdates: true });
  // The value is undefined, not 0, until both the balance and the positions are known. The strict
  // comparison below therefore keeps the module on screen while they load.
  const { portfolioValue, openPositionCount, error, refetch } = portfolio;
  // Without any money and without deposits there is nothing to show.
  if (!MONEY_FLOWS.deposit && portfolioValue === 0 && openPositionCount === 0) return null;
  // An error replaces the summary only while no total is known; after a failed later read, the
  // last figures stay. The actions are drawn in both cases, so they remain within reach when the
  // portfolio cannot be read.
  return (
    <View style={tw('gap-4 pb-6')} testID={ids.MODULE}>
      {error && portfolioValue === undefined ? (
        <PredictOfflineState
          onRetry={refetch}
          description={strings('predict.error.description_short')}
          testID={`${ids.MODULE}-error`}
        />
      ) : (
        <PredictPortfolioSummary portfolio={portfolio} />
      )}
      <PredictPortfolioActions
        positionCount={openPositionCount}
        onDepositWalletWithdrawPress={onDepositWalletWithdrawPress}
      />
    </View>
  );
}

/**
 * Turns a portfolio into the title, the total, the claim button and a second line. An unknown
 * total puts skeletons in place of both figures, but the claim button depends only on the
 * claimable positions, so it can appear while the balance is still loading.
 */
export function PredictPortfolioSummary({
  portfolio,
  claimOrigin = analyticsProperties,
}: {
  portfolio: Portfolio;
  /** Where the button is shown, as reported with a claim. */
  claimOrigin?: PredictAnalyticsProperties;
}) {
  const tw = useTailwind();
  const isHidden = useSelector(selectPrivacyMode);
  const isEnlarged = useIsTextEnlarged();
  // The default of 0 is never displayed: the line that uses it needs a known total, and a total is
  // known only together with the balance.
  const { portfolioValue, availableBalance = 0, pnl, openPositionCount } = portfolio;
  // Zero counts as a gain. A loss of 0.004 dollars was already rounded to 0 by getPositionsPnl, so
  // it is not shown in the error colour.
  const isGain = pnl.amount >= 0;
  // The profit covers open positions only, so it is left out when there are none, and the text
  // after it changes too. The percentage falls back to 0 for positions that cost nothing, where it
  // is undefined.
  return (
    <View testID={ids.SUMMARY}>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {strings('predict.portfolio.title')}
      </Text>
      {/* Beside the enlarged button, the value would shrink until it could not be read. */}
      <View style={tw(isEnlarged ? 'items-start pb-2' : 'flex-row items-center gap-3')}>
        <View style={tw(isEnlarged ? 'w-full' : 'flex-1')}>
          {portfolioValue === undefined ? (
            <Skeleton height={64} width={180} testID={ids.PRIMARY_SKELETON} />
          ) : (
            <Figure amount={formatFunds(portfolioValue)} isHidden={isHidden} testID={ids.PRIMARY_VALUE} />
          )}
        </View>
        <ClaimButton portfolio={portfolio} origin={claimOrigin} isHidden={isHidden} />
      </View>
      {portfolioValue === undefined ? (
        <Skeleton height={20} width={240} testID={ids.SECONDARY_SKELETON} />
      ) : (
        <View style={tw('flex-row flex-wrap items-center gap-x-1')} testID={ids.SECONDARY_LINE}>
          {openPositionCount > 0 ? (
            <SensitiveText
              isHidden={isHidden}
              variant={TextVariant.BodySm}
              color={isGain ? TextColor.SuccessDefault : TextColor.ErrorDefault}
            >
              {formatPredictUnrealizedPnLStringParts({ cashUpnl: pnl.amount, percentUpnl: pnl.percent ?? 0 }).amount}
            </SensitiveText>
          ) : null}
          <SensitiveText isHidden={isHidden} variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {strings(openPositionCount > 0 ? 'predict.portfolio.on_positions' : 'predict.portfolio.available', {
              available: formatFunds(availableBalance),
            })}
          </SensitiveText>
        </View>
      )}
    </View>
  );
}

/**
 * Offers to claim everything that can be claimed, and draws nothing without a claim flow or
 * claimable positions. The label follows the amount: claimable values of 0 and 12 give a label
 * with 12 dollars, while a single 0 counts as one position with no winnings and gives the clear
 * label. In privacy mode the winnings label leaves out the amount, since a button text is not
 * masked by SensitiveText.
 */
function ClaimButton({
  portfolio,
  origin,
  isHidden,
}: {
  portfolio: Portfolio;
  origin: PredictAnalyticsProperties;
  isHidden: boolean;
}) {
  const { executeGuardedAction } = usePredictActionGuard({ navigation: useNavigation<NavigationReference>() });
  const isClaiming = useIsClaiming();
  const { claim } = MONEY_FLOWS;
  const { openPositionCount, claimablePositionCount, claimableAmount, hasClaimableWinnings } = portfolio;
  if (!claim || claimablePositionCount === 0) return null;
  // The counts come after the spread, so they win over equal keys in the origin. The number sent
  // is that of open positions, not of those being claimed.
  const claimAll = () =>
    claim({ analyticsProperties: { ...origin, openPositionsCount: openPositionCount, hasClaimableWinnings } });
  // The guard is told that money is taken out, as it is for withdrawals but not for deposits.
  return (
    <Button
      size={ButtonSize.Md}
      isLoading={isClaiming}
      onPress={() =>
        void executeGuardedAction(claimAll, { attemptedAction: ATTEMPTED_ACTION.CLAIM, takesMoneyOut: true })
      }
      testID={ids.CLAIM_BUTTON}
    >
      {/* A claim also clears lost positions, which pay nothing. */}
      {hasClaimableWinnings && !isHidden
        ? strings('predict.portfolio.claim_amount', { amount: formatFunds(claimableAmount) })
        : strings(hasClaimableWinnings ? 'predict.portfolio.claim' : 'predict.portfolio.clear')}
    </Button>
  );
}

/**
 * Draws the positions button in every case, and the deposit and withdraw buttons only when their
 * flows exist.
 */
function PredictPortfolioActions({ positionCount, onDepositWalletWithdrawPress }: Props & { positionCount: number }) {
  const tw = useTailwind();
  const { executeGuardedAction } = usePredictActionGuard({ navigation: useNavigation<NavigationReference>() });
  const openPositions = useOpenPositions();
  // This handler already runs inside the guard, so wrapping it again as the deposit is wrapped
  // would guard the same press twice.
  const withdraw = useWithdrawPress(onDepositWalletWithdrawPress);
  const { deposit } = MONEY_FLOWS;
  return (
    <View style={tw('flex-row flex-wrap gap-2')} testID={ids.ACTIONS}>
      {deposit ? (
        <PredictPortfolioAction
          label={strings('predict.portfolio.add_funds')}
          iconName="Add"
          onPress={() =>
            void executeGuardedAction(() => deposit({ analyticsProperties }), {
              attemptedAction: ATTEMPTED_ACTION.DEPOSIT,
            })
          }
          testID={ids.ACTION_ADD_FUNDS}
        />
      ) : null}
      <PredictPortfolioAction
        label={strings('predict.portfolio.positions')}
        badge={positionCount}
        onPress={openPositions}
        testID={ids.ACTION_POSITIONS}
      />
      {withdraw ? (
        <PredictPortfolioAction
          label={strings('predict.portfolio.withdraw')}
          iconName="Arrow2UpRight"
          onPress={withdraw}
          testID={ids.ACTION_WITHDRAW}
        />
      ) : null}
    </View>
  );
}

type ActionProps = { label: string; iconName?: IconName; badge?: number; onPress: () => void; testID: string };

/**
 * A badge of 0 is treated like a missing one, so an account without open positions shows just the
 * label. The label is kept to one line and may shrink, which leaves room for the icon and the
 * badge on a narrow button.
 */
export function PredictPortfolioAction({ label, iconName, badge = 0, onPress, testID }: ActionProps) {
  const tw = useTailwind();
  return (
    <Touchable
      onPress={onPress}
      style={tw('min-h-12 grow flex-row items-center justify-center gap-2 rounded-xl bg-muted px-2')}
      pressedStyle={tw('bg-background-muted-pressed')}
      testID={testID}
    >
      {iconName ? <Icon name={iconName} /> : null}
      <Text variant={TextVariant.BodySm} numberOfLines={1} style={tw('shrink font-medium')}>
        {label}
      </Text>
      {badge > 0 ? (
        <View style={tw('min-w-6 items-center rounded-full bg-primary-default px-2')} testID={ids.ACTION_BADGE}>
          <Text variant={TextVariant.BodySm} color={TextColor.PrimaryInverse}>
            {badge}
          </Text>
        </View>
      ) : null}
    </Touchable>
  );
}
