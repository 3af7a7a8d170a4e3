/*
 * Shows the description of one reward and, if it can still be claimed, a button with an optional
 * text input. Everything about the reward comes from the route parameters; only the typed text and
 * the progress of the claim are held here. `claim` sends the request through `useClaimReward`, and
 * after a success records the event, closes the sheet and shows a toast. A link to the partner is
 * offered independently of whether a claim is possible.
 */
import {
  AvatarIcon,
  type BottomSheetRef,
  Button,
  ButtonVariant,
  Input,
  Text,
  TextColor,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { useParams } from '~/util/navigation/navUtils';
import { useRewardsToast } from '../hooks/useRewardsToast';
import { REWARDS_VIEW_SELECTORS as ids } from '../testIds';
import { openPartnerLink } from '../utils/openPartnerLink';
import { trackRewardsEvent } from '../utils/trackRewardsButton';
import { ClaimError } from './ClaimError';
import { useClaimReward } from './useClaimReward';

type Params = RouteParams[typeof RouteNames.MODAL.REWARDS_CLAIM_BOTTOM_SHEET_MODAL];

/** Describes a reward, and claims it. */
export function RewardsClaimBottomSheetModal() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { title, icon, description, claimUrl, showInput, inputPlaceholder, rewardId, seasonRewardId, ...reward } =
    useParams<Params>();
  const { showToast, RewardsToastOptions } = useRewardsToast();
  const { claimReward, isClaimingReward, claimRewardError, clearClaimRewardError } = useClaimReward();
  const sheet = useRef<BottomSheetRef>(null);
  const [text, setText] = useState('');
  // Without an id, or when the reward is locked or already claimed, the sheet is purely
  // informative: both the input and the claim button are left out.
  const canClaim = rewardId !== undefined && !reward.isLocked && !reward.hasClaimed;
  // Used for the button as well as for the request. Three spaces become an empty text and keep the
  // button disabled, while " AB12 " is sent as "AB12".
  const typed = text.trim();

  const claim = async () => {
    // The id check also narrows its type for the call below; the flag stops a second press during
    // a running claim.
    if (!rewardId || isClaimingReward) return;
    // The sheet shows the error.
    const isClaimed = await claimReward(rewardId, showInput ? { data: { input: typed } } : {}).catch(() => false);
    // False stands for a refusal and for a member without a subscription. In both cases the hook
    // has already set the text that `ClaimError` shows, so no toast is needed.
    if (!isClaimed) return;
    trackRewardsEvent('REWARDS_REWARD_CLAIMED', { reward_id: seasonRewardId, reward_name: title });
    sheet.current?.onCloseBottomSheet(() =>
      showToast(RewardsToastOptions.success(strings('rewards.claim.done'), title)),
    );
  };

  return (
    <TitledSheet
      ref={sheet}
      title={title}
      goBack={goBack}
      isInteractable={!isClaimingReward}
      footer={
        <>
          {canClaim ? (
            <Button
              isFullWidth
              isLoading={isClaimingReward}
              isDisabled={showInput && !typed}
              onPress={claim}
              testID={ids.CLAIM_BUTTON}
            >
              {strings('rewards.claim.button')}
            </Button>
          ) : null}
          {claimUrl ? (
            <Button
              isFullWidth
              variant={ButtonVariant.Secondary}
              isDisabled={isClaimingReward}
              onPress={() => openPartnerLink(claimUrl)}
            >
              {strings('rewards.claim.open_link')}
            </Button>
          ) : null}
        </>
      }
    >
      <View style={tw('gap-4')}>
        <AvatarIcon iconName={icon} size="xl" />
        <Text color={TextColor.TextAlternative}>{description}</Text>
        {showInput && canClaim ? (
          <Input
            value={text}
            onChangeText={(changed) => {
              setText(changed);
              // Removes the refusal of the previous attempt as soon as the member edits the text
              // it was about.
              clearClaimRewardError();
            }}
            placeholder={inputPlaceholder}
            accessibilityLabel={inputPlaceholder ?? title}
            maxLength={100}
            isDisabled={isClaimingReward}
            testID={ids.CLAIM_INPUT}
          />
        ) : null}
        <ClaimError text={claimRewardError} />
      </View>
    </TitledSheet>
  );
}
