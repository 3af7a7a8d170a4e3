import type { ActivityItem, ActivityKind } from '@nembra/activity-formatting';
import { Button } from '@nembra/design-system';
import { toEvmCaipChainId } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { strings, type TextKey } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { TransactionDetailsHero } from '../pay/TransactionDetailsHero';
import { canRepeat } from '../pay/TransactionDetailsRetry';
import { useActivityPayMetadata } from '../pay/usePayMetadata';
import { ActivityDetailsSelectorsIDs } from '../testIds';
import { ActivityDetailsBlockExplorerButton } from './ActivityDetailsBlockExplorerButton';
import { ActivityDetailsStandardTemplate } from './ActivityDetailsStandardTemplate';

const { HOME_TABS, MONEY, PERPS, PREDICT } = RouteNames;

type Place = { label: TextKey; open(navigate: NavigationReference['navigate']): void };

const PREDICTIONS: Place = {
  label: 'activity_details.open_predict',
  open: (navigate) => navigate(PREDICT.ROOT, { screen: PREDICT.MARKET_LIST }),
};
const TRADING: Place = {
  label: 'activity_details.open_perps',
  open: (navigate) => navigate(PERPS.ROOT, { screen: PERPS.HOME }),
};

const MONEY_ACCOUNT: Place = {
  label: 'activity_details.open_money',
  open: (navigate) => navigate(HOME_TABS, { screen: MONEY.ROOT }, { pop: true }),
};

const PLACES: Partial<Record<ActivityKind, Place>> = {
  predictionsAddFunds: PREDICTIONS,
  predictionsWithdrawFunds: PREDICTIONS,
  predictionClaimWinnings: PREDICTIONS,
  perpsAddFunds: TRADING,
  perpsWithdrawFunds: TRADING,
  moneyAddFunds: MONEY_ACCOUNT,
  moneyWithdrawFunds: MONEY_ACCOUNT,
};

/** A deposit to or a withdrawal from one of the wallet's balances (such as perps), with a link to it. */
export function FundsDetails({ item }: { item: ActivityItem }) {
  const { navigate } = useNavigation<NavigationReference>();
  const place = PLACES[item.type];
  const pay = useActivityPayMetadata(item);
  // If the withdrawal was converted to another token, the final transaction is on that token's chain.
  const chainId = pay?.isPostQuote && pay.chainId ? toEvmCaipChainId(pay.chainId) : item.chainId;
  return (
    <ActivityDetailsStandardTemplate
      item={item}
      header={<TransactionDetailsHero item={item} />}
      token={item.data.token}
      explorerButton={
        <ActivityDetailsBlockExplorerButton chainId={chainId} hash={item.hash} isQuiet={item.status === 'pending'} />
      }
      actions={
        place ? (
          <Button
            size="lg"
            isFullWidth
            // The button above repeats the transfer, and is then the primary one.
            variant={canRepeat(item) ? 'secondary' : 'primary'}
            onPress={() => place.open(navigate)}
            testID={ActivityDetailsSelectorsIDs.DO_IT_AGAIN_BUTTON}
          >
            {strings(place.label)}
          </Button>
        ) : null
      }
    />
  );
}
