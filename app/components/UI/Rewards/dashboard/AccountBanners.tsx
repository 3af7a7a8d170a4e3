/*
 * Works out from the opt-in state of the account groups whether to show a banner for the selected
 * group, one for the others, or nothing. Dismissals are stored in the rewards state of Redux, per
 * group for the first banner and once for the second. Apart from the banners, an effect opens the
 * opt-in sheet by itself for a selected group that is not taking part, and uses the session
 * tracker to avoid repeating that.
 */
import { useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';
import { View } from 'react-native';
import { useDispatch, useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { setHideCurrentAccountNotOptedInBanner, setHideUnlinkedAccountsBanner } from '~/reducers/rewards';
import { selectSelectedAccountGroupId } from '~/selectors/accountTreeController';
import type { RootState } from '~/store/types';
import { RewardsInfoBanner } from '../parts/banners';
import { ModalSessionTracker } from '../settings/ModalSessionTracker';
import { useAccountGroupsOptIn } from '../settings/useAccountGroupsOptIn';

const { MODAL } = RouteNames;
const UNLINKED_PROMPT = 'unlinked-account-group';

/** Shows that the selected account, or other accounts, do not take part yet. */
export function AccountBanners() {
  const tw = useTailwind();
  const dispatch = useDispatch();
  const { navigate, isFocused } = useNavigation<NavigationReference & { isFocused(): boolean }>();
  const groupId = useSelector(selectSelectedAccountGroupId);
  const { hideCurrentAccountNotOptedInBanner, hideUnlinkedAccountsBanner, bulkLink } = useSelector(
    ({ rewards }: RootState) => rewards,
  );
  const { wallets } = useAccountGroupsOptIn();
  const groups = wallets.flatMap((wallet) => wallet.groups);
  // Undefined while the groups do not contain the selected one, in which case neither the banner
  // nor the prompt for it appears.
  const current = groups.find(({ id }) => id === groupId);
  const isLinking = bulkLink.status === 'running';
  // A single opted-in account is enough to count the group as taking part. During a bulk link the
  // lists are still changing, so both banners are held back.
  const isCurrentOut = !isLinking && current !== undefined && current.optedInAccounts.length === 0;
  const isHidden = hideCurrentAccountNotOptedInBanner.some((one) => one.accountGroupId === groupId && one.hide);
  // Unlike the check above, one opted-out account is enough here. With the selected group left
  // out, a group with 2 accounts in and 1 out counts, and a group with 3 in and none out does not,
  // which gives 1.
  const others = isLinking
    ? 0
    : groups.filter((group) => group !== current && group.optedOutAccounts.length > 0).length;

  const add = () =>
    groupId &&
    navigate(MODAL.ROOT_MODAL_FLOW, {
      screen: MODAL.REWARDS_OPT_IN_ACCOUNT_GROUP,
      params: { accountGroupId: groupId },
    });

  useEffect(() => {
    const tracker = ModalSessionTracker.getInstance();
    // The focus is asked for when the effect runs, so the prompt does not open over another
    // screen. A dismissed banner suppresses the prompt for that group as well.
    if (!isCurrentOut || isHidden || !groupId || !isFocused() || tracker.hasShownModal(groupId, UNLINKED_PROMPT))
      return;
    // Marked before navigating, so that a further run of the effect for the same group finds the
    // mark and stops.
    tracker.markModalAsShown(groupId, UNLINKED_PROMPT);
    navigate(MODAL.ROOT_MODAL_FLOW, {
      screen: MODAL.REWARDS_OPT_IN_ACCOUNT_GROUP,
      params: { accountGroupId: groupId, isPrompt: true },
    });
  }, [isCurrentOut, isHidden, groupId, isFocused, navigate]);

  const showsCurrent = isCurrentOut && !isHidden;
  // At most one banner is shown, and the selected group goes first. Once its banner is dismissed,
  // the one for the others can take its place.
  const showsOthers = others > 0 && !hideUnlinkedAccountsBanner && !showsCurrent;
  if (!showsCurrent && !showsOthers) return null;
  return (
    <View style={tw('pt-2')}>
      {showsCurrent ? (
        <RewardsInfoBanner
          title={strings('rewards.unlinked.current_title', { name: current?.name ?? '' })}
          description={strings('rewards.unlinked.current_description')}
          confirmButtonLabel={strings('rewards.unlinked.add')}
          onConfirm={add}
          onDismiss={() =>
            groupId && dispatch(setHideCurrentAccountNotOptedInBanner({ accountGroupId: groupId, hide: true }))
          }
          testID="rewards-current-account-banner"
        />
      ) : (
        <RewardsInfoBanner
          title={strings('rewards.unlinked.others_title')}
          description={strings('rewards.unlinked.others_description')}
          confirmButtonLabel={strings('rewards.unlinked.choose')}
          onConfirm={() => navigate(RouteNames.REWARDS_SETTINGS_VIEW)}
          onDismiss={() => dispatch(setHideUnlinkedAccountsBanner(true))}
          testID="rewards-unlinked-accounts-banner"
        />
      )}
    </View>
  );
}
