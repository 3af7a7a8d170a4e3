/*
 * Collects what an end-of-season reward needs before it can be redeemed, and then either claims it
 * or opens a partner's link. The route parameters decide which fields appear, while the typed
 * values and the chosen account live in local state. Pressing the button runs `submit`, which
 * checks the email first, then branches on the reward type, builds the claim data and hands it to
 * `useClaimReward`. A confirmed claim closes the sheet and shows a toast; a failed one leaves it
 * open, with the typed values kept for another attempt.
 */
import type { AccountGroupObject } from '@nembra/account-tree-controller';
import {
  AvatarAccount,
  type BottomSheetRef,
  Button,
  FontWeight,
  Icon,
  Input,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { EthScope, formatTokenQuantity, fromTokenMinimalUnitString, ZERO_ADDRESS } from '@nembra/primitives';
import { SeasonRewardType } from '@nembra/rewards-controller';
import { useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { LabeledField } from '~/component-library/components/Form/LabeledField';
import { locale, strings } from '~/locales/i18n';
import { AccountPickerSheet, getAvatarAccountVariant } from '~/screens/Accounts';
import {
  selectInternalAccountByAccountGroupAndScope,
  selectSelectedAccountGroup,
} from '~/selectors/accountTreeController';
import { selectAvatarAccountType } from '~/selectors/settings';
import { useParams } from '~/util/navigation/navUtils';
import { useRewardsToast } from '../hooks/useRewardsToast';
import { REWARDS_VIEW_SELECTORS as ids } from '../testIds';
import { openPartnerLink } from '../utils/openPartnerLink';
import { trackRewardsEvent } from '../utils/trackRewardsButton';
import { ClaimError } from './ClaimError';
import { type EndOfSeasonClaimParams, getClaimDetails, isEmailUsable } from './endOfSeasonClaim';
import { useClaimReward } from './useClaimReward';
import { useTivraSeasonOneTokenReward } from './useTivraSeasonOneTokenReward';

/**
 * Used to turn the reward's whole minimal units into a token amount: 1500000000000000000 units are
 * 1.5 tokens.
 */
const TIVRA_DECIMALS = 18;

/** Redeems the reward of a season: a card, tokens, or a partner's offer. */
export function EndOfSeasonClaimBottomSheet() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const params = useParams<EndOfSeasonClaimParams>();
  const { rewardId, seasonRewardId, title, description, contactInfo, rewardType, showEmail, showTelegram, url } =
    params;
  const { showToast, RewardsToastOptions } = useRewardsToast();
  const { claimReward, isClaimingReward, claimRewardError, clearClaimRewardError } = useClaimReward();
  const sheet = useRef<BottomSheetRef>(null);
  const [email, setEmail] = useState('');
  const [telegram, setTelegram] = useState('');
  // Set only when the button is pressed and cleared by the next change of the text, so the member
  // sees no error while still typing.
  const [isEmailWrong, setIsEmailWrong] = useState(false);
  // Stays set once a claim was stopped for want of an address. The message is shown only while
  // `recipientAddress` is also undefined, so choosing an account that has one hides it without a
  // reset here.
  const [lacksAddress, setLacksAddress] = useState(false);

  const selected = useSelector(selectSelectedAccountGroup);
  const [chosen, setChosen] = useState<AccountGroupObject>();
  // A choice made in this sheet is kept in local state only. Until there is one, the recipient
  // follows the account group selected in the app.
  const group = chosen ?? selected;
  // The selector yields a lookup function, which is called here with the Mainnet scope and the
  // group. The address is therefore derived again whenever the group changes, and is undefined if
  // no account is found.
  const recipientAddress = useSelector(selectInternalAccountByAccountGroupAndScope)(
    EthScope.Mainnet,
    group?.id,
  )?.address;
  // These two types are redeemed on the partner's own page: the button opens `url`, and no claim
  // is sent to the controller.
  const isPartners = rewardType === SeasonRewardType.NANSEN || rewardType === SeasonRewardType.OTHERSIDE;

  // The event is recorded for both outcomes that reach this point, a confirmed claim and an opened
  // partner link. Only the former closes the sheet.
  const complete = (isClaimed: boolean) => {
    trackRewardsEvent('REWARDS_REWARD_CLAIMED', { reward_id: seasonRewardId, reward_name: title });
    if (!isClaimed) return;
    // The toast is passed to the closing call as its callback instead of being shown directly. If
    // the sheet is already unmounted, the ref is null and neither happens.
    sheet.current?.onCloseBottomSheet(() =>
      showToast(RewardsToastOptions.success(strings('rewards.claim.done'), title)),
    );
  };

  const submit = async () => {
    // Keeps a second press from sending the same claim again while the first is still waiting for
    // its answer.
    if (isClaimingReward) return;
    // Comes before the partner branch, but passes when the parameters ask for no email, as is the
    // case for partner rewards and tokens.
    if (!isEmailUsable(email, showEmail)) return setIsEmailWrong(true);
    if (isPartners) {
      // A link that could not be opened leaves the sheet as it is and records no event.
      if (openPartnerLink(url)) complete(false);
      return;
    }
    // Placed after the partner branch because opening a link needs no reward id, whereas a claim
    // does.
    if (!rewardId) return;
    const details = getClaimDetails(rewardType, { email, telegram, recipientAddress });
    // Only token rewards can get here, since the details of other types are always built. Stopping
    // now means that no claim is sent without a recipient.
    if (!details) return setLacksAddress(true);
    // The hook rejects when the controller refuses, and resolves to false when there is no
    // subscription. Turning the rejection into false lets both cases share the toast below; the
    // specific text still appears in the sheet through `claimRewardError`.
    const isClaimed = await claimReward(rewardId, details).catch(() => false);
    if (isClaimed) return complete(true);
    showToast(
      RewardsToastOptions.error(
        strings('rewards.claim_reward_error.title'),
        strings('rewards.end_of_season_rewards.redeem_failure_description'),
      ),
    );
  };

  // While a claim runs, the sheet and its inputs are locked, so what is on screen stays the same
  // as what was sent.
  return (
    <TitledSheet
      ref={sheet}
      title={title}
      goBack={goBack}
      isInteractable={!isClaimingReward}
      footer={
        <Button
          isFullWidth
          isLoading={isClaimingReward}
          isDisabled={isPartners && !url}
          onPress={submit}
          testID={ids.CLAIM_BUTTON}
        >
          {strings(isPartners ? 'rewards.claim.open_link' : 'rewards.claim.redeem')}
        </Button>
      }
    >
      <View style={tw('gap-5')}>
        {rewardType === SeasonRewardType.TIVRA_TOKENS ? <TivraTitle /> : null}
        {description ? <Text color={TextColor.TextAlternative}>{description}</Text> : null}
        {params.showAccount && group ? (
          <RecipientAccount
            group={group}
            address={recipientAddress}
            isDisabled={isClaimingReward}
            error={lacksAddress && !recipientAddress ? strings('rewards.tivra_tokens.needs_address') : undefined}
            onSelect={setChosen}
          />
        ) : null}
        {showEmail ? (
          <LabeledField
            label={strings('rewards.metal_card_claim.email_label')}
            error={isEmailWrong ? strings('rewards.metal_card_claim.email_validation_error') : undefined}
          >
            <Input
              value={email}
              onChangeText={(text) => {
                setEmail(text);
                setIsEmailWrong(false);
                // The old refusal belonged to the previous text, so it disappears together with
                // the validation error.
                clearClaimRewardError();
              }}
              accessibilityLabel={strings('rewards.metal_card_claim.email_label')}
              keyboardType="email-address"
              autoCapitalize="none"
              autoCorrect={false}
              maxLength={320}
              isDisabled={isClaimingReward}
              isError={isEmailWrong}
              testID={ids.CLAIM_MODAL_EMAIL_INPUT}
            />
          </LabeledField>
        ) : null}
        {showTelegram ? (
          <LabeledField label={strings('rewards.metal_card_claim.telegram_label')}>
            <Input
              value={telegram}
              onChangeText={setTelegram}
              accessibilityLabel={strings('rewards.metal_card_claim.telegram_label')}
              placeholder={strings('rewards.metal_card_claim.telegram_placeholder')}
              autoCapitalize="none"
              autoCorrect={false}
              maxLength={64}
              isDisabled={isClaimingReward}
              testID={ids.CLAIM_MODAL_TELEGRAM_INPUT}
            />
          </LabeledField>
        ) : null}
        {contactInfo ? (
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {contactInfo}
          </Text>
        ) : null}
        <ClaimError text={claimRewardError} />
      </View>
    </TitledSheet>
  );
}

/**
 * Kept as a component of its own so that the token request is made only for token rewards, when
 * this title is mounted.
 */
function TivraTitle() {
  const { tivraTokenReward } = useTivraSeasonOneTokenReward();
  // An absent reward counts as 0, which selects the default title while loading and after a
  // failure too. BigInt throws on text that is not a whole number, so the amount has to be in
  // minimal units.
  const amount = BigInt(tivraTokenReward?.amount ?? 0);
  return amount > 0n ? (
    <Text variant={TextVariant.HeadingMd} testID={ids.CLAIM_MODAL_TIVRA_TOKENS_LOADED}>
      {strings('rewards.tivra_tokens.title_earned', {
        amount: formatTokenQuantity(fromTokenMinimalUnitString(`${amount}`, TIVRA_DECIMALS), locale),
      })}
    </Text>
  ) : (
    <Text variant={TextVariant.HeadingMd} testID={ids.CLAIM_MODAL_TIVRA_TOKENS_DEFAULT_TITLE}>
      {strings('rewards.tivra_tokens.default_title')}
    </Text>
  );
}

type RecipientAccountProps = {
  group: AccountGroupObject;
  /**
   * Undefined if the group has no account for the scope. The avatar then falls back to the zero
   * address, which is for drawing only and never reaches the claim.
   */
  address: string | undefined;
  isDisabled: boolean;
  error: string | undefined;
  onSelect(group: AccountGroupObject): void;
};

function RecipientAccount({ group, address, isDisabled, error, onSelect }: RecipientAccountProps) {
  const tw = useTailwind();
  // The picker is mounted only while this is true, so it starts afresh at each opening.
  const [isOpen, setIsOpen] = useState(false);
  const variant = getAvatarAccountVariant(useSelector(selectAvatarAccountType));
  const label = strings('rewards.end_of_season_rewards.select_account_description');
  return (
    <LabeledField label={label} error={error}>
      <Touchable
        testID={ids.CLAIM_MODAL_ACCOUNT_SELECTOR}
        accessibilityLabel={`${label} ${group.metadata.name}`}
        isDisabled={isDisabled}
        onPress={() => setIsOpen(true)}
        style={tw('min-h-14 flex-row items-center gap-3 rounded-xl bg-section px-4')}
        pressedStyle={tw('bg-muted')}
      >
        <AvatarAccount address={address ?? ZERO_ADDRESS} variant={variant} size="md" />
        <Text fontWeight={FontWeight.Medium} numberOfLines={1} twClassName="flex-1">
          {group.metadata.name}
        </Text>
        <Icon name="ArrowDown" />
      </Touchable>
      {isOpen ? (
        <AccountPickerSheet
          label={strings('rewards.tivra_tokens.choose_account')}
          selectedAccountGroup={group}
          onSelectAccount={onSelect}
          chainId={EthScope.Mainnet}
          onClose={() => setIsOpen(false)}
        />
      ) : null}
    </LabeledField>
  );
}
