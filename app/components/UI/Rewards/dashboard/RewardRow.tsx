/*
 * Renders one reward as a list row whose text and end control follow from its state: locked,
 * claimable, claimed or expired. That state is derived on each render from the unlocked record,
 * the corrected clock and a controller event that reports claims. Pressing the button either calls
 * the given handler or opens the general claim sheet with a copy of the reward's data as route
 * parameters.
 */
import { correctedNow } from '@nembra/controller-host';
import {
  AvatarIcon,
  Button,
  ButtonSize,
  CopyButton,
  FontWeight,
  Icon,
  IconColor,
  IconSize,
  ListItem,
  Text,
  TextColor,
  TextVariant,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import { RewardClaimStatus, type SeasonReward, type UnlockedReward } from '@nembra/rewards-controller';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { ClipboardHelper } from '~/util/clipboard';
import { formatDateRemaining } from '../utils/formatUtils';
import { getIconName } from '../utils/getIconName';

const { MODAL } = RouteNames;

export type RewardRowProps = {
  reward: SeasonReward;
  /** Undefined until the member reaches the tier of this reward. */
  unlocked?: UnlockedReward;
  /** Replaces the usual sheet for claiming. */
  onPress?: (unlocked: UnlockedReward, reward: SeasonReward) => void;
};

/** Shows a reward of a season, with a button to claim it. */
export function RewardRow({ reward, unlocked, onPress }: RewardRowProps) {
  const isEnlarged = useIsTextEnlarged();
  const { navigate } = useNavigation<NavigationReference>();
  const isLocked = !unlocked;
  // Lets the row switch to claimed as soon as the controller reports it, without waiting for a new
  // `unlocked` record.
  const isJustClaimed = useIsJustClaimed(unlocked?.id);
  const hasClaimed = isJustClaimed || unlocked?.claimStatus === RewardClaimStatus.CLAIMED;
  // A claimed reward never counts as expired, and one without an end date does not expire. The end
  // itself is already too late: with an expiry of 12:00:00, a corrected time of exactly 12:00:00
  // gives true.
  const isExpired = Boolean(unlocked?.expiresAt) && !hasClaimed && Date.parse(unlocked!.expiresAt!) <= correctedNow();
  // The code is revealed only after the claim. If the record does not carry one yet, the row shows
  // the general "claimed" text and no copy button.
  const code = hasClaimed ? unlocked?.claim?.data?.code : undefined;
  const canClaim = !isLocked && !hasClaimed && !isExpired;

  const press = () => {
    // Passing this check also proves that `unlocked` is defined, because `isLocked` is derived
    // from it; the lines below rely on that.
    if (!canClaim) return;
    // A given handler replaces the navigation entirely, so it has to take over the whole claim.
    if (onPress) return onPress(unlocked, reward);
    navigate(MODAL.ROOT_MODAL_FLOW, {
      screen: MODAL.REWARDS_CLAIM_BOTTOM_SHEET_MODAL,
      params: {
        title: reward.name,
        icon: getIconName(reward.iconName),
        description: reward.longUnlockedDescription || reward.longDescription,
        claimUrl: unlocked.claim?.data?.url,
        showInput: reward.inputPlaceholder !== undefined,
        inputPlaceholder: reward.inputPlaceholder,
        rewardId: unlocked.id,
        seasonRewardId: reward.id,
        rewardType: reward.rewardType,
        isLocked,
        hasClaimed,
      },
    });
  };

  return (
    <ListItem
      avatar={<AvatarIcon iconName={getIconName(reward.iconName)} />}
      title={reward.name}
      titleProps={{ numberOfLines: isEnlarged ? undefined : 2 }}
      description={
        <RewardStatus
          isExpired={isExpired}
          timeLeft={canClaim && unlocked.expiresAt ? formatDateRemaining(unlocked.expiresAt) : null}
          description={
            hasClaimed
              ? (code ?? strings('rewards.unlocked_rewards.claimed'))
              : isLocked
                ? reward.shortDescription
                : reward.shortUnlockedDescription
          }
        />
      }
      endAccessory={
        canClaim ? (
          <Button size={ButtonSize.Sm} onPress={press} testID={`rewards-claim-${reward.id}`}>
            {strings('rewards.claim.button')}
          </Button>
        ) : code ? (
          <CopyButton
            copyText={code}
            onCopy={ClipboardHelper.setString}
            accessibilityLabel={strings('rewards.unlocked_rewards.copy_code')}
          />
        ) : isLocked ? (
          <Icon name="Lock" size={IconSize.Sm} color={IconColor.IconAlternative} />
        ) : null
      }
      testID={`rewards-reward-${reward.id}`}
    />
  );
}

/** Whether the reward was claimed while it is shown. The programme may take long to list it as claimed. */
function useIsJustClaimed(id: string | undefined): boolean {
  const [claimedId, setClaimedId] = useState<string>();
  useEffect(() => {
    const messenger = EngineHolder.controllerMessenger;
    // Events for other rewards leave the state unchanged, because every mounted row hears all
    // claims.
    const note = ({ rewardId }: { rewardId: string }) => setClaimedId((before) => (rewardId === id ? id : before));
    messenger.subscribe('RewardsController:rewardClaimed', note);
    // Unsubscribing needs the very function that was subscribed. When the id changes, the old
    // listener is removed before a new one is added.
    return () => messenger.unsubscribe('RewardsController:rewardClaimed', note);
  }, [id]);
  // Comparing with the current id keeps a row that is reused for another reward from appearing
  // claimed. The check for undefined is needed because a locked row would otherwise match the
  // empty initial state.
  return id !== undefined && id === claimedId;
}

type RewardStatusProps = { isExpired: boolean; timeLeft: string | null; description: string };

/** Shows until when a reward can be claimed, or else its description. */
function RewardStatus({ isExpired, timeLeft, description }: RewardStatusProps) {
  const tw = useTailwind();
  // The clock icon goes with the two texts about time, and not with a plain description.
  const hasClock = isExpired || timeLeft !== null;
  // Expiry wins over the time left, which in turn wins over the description. A claimable reward
  // with an end date therefore shows the remaining time in place of its description.
  const text = isExpired
    ? strings('rewards.unlocked_rewards.expired')
    : timeLeft !== null
      ? strings('rewards.unlocked_rewards.time_left', { time: timeLeft })
      : description;
  // An empty description yields no element at all, so the row keeps no blank line.
  if (!text) return null;
  return (
    <View style={tw('flex-row items-center gap-1')}>
      {hasClock ? <Icon name="Clock" size={IconSize.Xs} color={IconColor.IconAlternative} /> : null}
      <Text
        variant={TextVariant.BodySm}
        fontWeight={FontWeight.Medium}
        color={TextColor.TextAlternative}
        numberOfLines={2}
        twClassName="shrink"
      >
        {text}
      </Text>
    </View>
  );
}
