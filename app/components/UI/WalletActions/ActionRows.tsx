/*
 * Renders the list of wallet actions shared by the full sheet and the trade menu. The store
 * decides which actions are offered, and connectivity decides which of them can be pressed. A
 * press only hands the action to onPress; the parent closes itself and opens it.
 */
import { Icon, ListItem, Tag, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { useIsPerpsProModeActive } from '~/components/UI/Perps';
import { strings } from '~/locales/i18n';
import { selectIsOffline } from '~/selectors/connectivityController';
import type { RootState } from '~/store/types';
import { WALLET_ACTIONS, type WalletAction } from './actions';
import { WalletActionsBottomSheetSelectorsIDs as ids } from './testIds';

/** The actions available in this build and to this user. */
export function ActionRows({ onPress, areTrades }: { onPress: (action: WalletAction) => void; areTrades?: boolean }) {
  const tw = useTailwind();
  const isOffline = useSelector(selectIsOffline);
  // Joins the ids into one string because useSelector compares results by identity, and a new
  // array would cause a render on each store update. Ids must therefore contain no comma. If
  // nothing is offered, split gives [''], which matches no action.
  const offered = useSelector((state: RootState) =>
    WALLET_ACTIONS.filter((action) => (!areTrades || action.isTrade) && (action.isOffered?.(state) ?? true))
      .map(({ testID }) => testID)
      .join(),
  ).split(',');
  const isPro = useIsPerpsProModeActive();
  // Filters the table again rather than mapping the ids, which keeps its order and gives back the
  // full actions.
  return WALLET_ACTIONS.filter(({ testID }) => offered.includes(testID)).map((action) => (
    <ListItem
      key={action.testID}
      avatar={
        <View style={tw('h-10 w-10 items-center justify-center rounded-full bg-muted')}>
          <Icon name={action.iconName} />
        </View>
      }
      title={strings(action.label)}
      titleEndAccessory={
        action.testID === ids.PERPS_BUTTON && isPro ? (
          <Tag testID={ids.PERPS_MODE_BADGE}>{strings('wallet.actions.pro')}</Tag>
        ) : undefined
      }
      description={action.description && strings(action.description)}
      isInteractive={!isOffline || action.worksOffline}
      onPress={isOffline && !action.worksOffline ? undefined : () => onPress(action)}
      testID={action.testID}
    />
  ));
}
