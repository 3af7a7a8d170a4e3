import {
  FontWeight,
  Screen,
  SensitiveText,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { findClaimedPositions, type PredictPositionRecord, PredictPositionStatus } from '@nembra/predict-controller';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { AvatarSize, AvatarVariant } from '~/component-library/components/Avatars/Avatar';
import { AvatarStack } from '~/component-library/components/Avatars/AvatarStack';
import { HeroButton } from '~/component-library/components/Buttons/HeroButton';
import { strings } from '~/locales/i18n';
import {
  type ConfirmationFooterProps,
  type ConfirmationLoaderProps,
  ConfirmationSelectorsIDs,
  type ConfirmationView,
  NetworkFeeDetailsRow,
  useIsPaidByProvider,
  useTransactionMetadataOrThrow,
} from '~/screens/Confirmations';
import { selectPredictControllerState } from '~/selectors/predictController';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { formatFunds } from '../parts/formatFunds';
import { PredictPicture } from '../parts/PredictPicture';
import { hasRelayedWallet } from './accountKind';
import { PredictClaimBackground } from './PredictClaimBackground';

/** The positions that the transaction claims. */
function useClaimed() {
  const { txParams } = useTransactionMetadataOrThrow();
  const claims = useSelector(selectPredictControllerState);
  const positions = findClaimedPositions(claims, txParams.from);
  const won = positions.filter(({ status }) => status !== PredictPositionStatus.LOST);
  return {
    won,
    // A cancelled game pays, but has no winner.
    hasWon: won.some(isWinner),
    amount: won.reduce((sum, { currentValue }) => sum + currentValue, 0),
  };
}

const isWinner = ({ status }: PredictPositionRecord) => status === PredictPositionStatus.WON;

function PredictClaimInfo() {
  const tw = useTailwind();
  const isHidden = useSelector(selectPrivacyMode);
  const isPaidByProvider = useIsPaidByProvider();
  const { won, hasWon, amount } = useClaimed();
  const heading = hasWon ? 'you_won' : won.length > 0 ? 'you_get_back' : 'nothing_won';
  return (
    <View style={tw('gap-6')}>
      <View style={tw('justify-end')}>
        <PredictClaimBackground />
        <View style={tw('absolute bottom-0 left-0 right-0 items-center gap-3')}>
          <Text color={TextColor.TextAlternative}>{strings(`predict.claim.${heading}`)}</Text>
          <SensitiveText
            isHidden={isHidden}
            fontWeight={FontWeight.Medium}
            style={{ fontSize: 64, lineHeight: 70 }}
            numberOfLines={1}
            adjustsFontSizeToFit
            maxFontSizeMultiplier={1}
            testID="predict-claim-amount"
          >
            {formatFunds(amount)}
          </SensitiveText>
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} style={tw('text-center')}>
            {strings(won.length > 0 ? 'predict.claim.goes_to_balance' : 'predict.claim.clears')}
          </Text>
        </View>
      </View>
      {isPaidByProvider ? null : <NetworkFeeDetailsRow />}
    </View>
  );
}

/** The number of won bets, with their markets. */
export function MultipleWinnings({ wonPositions }: { wonPositions: readonly PredictPositionRecord[] }) {
  const tw = useTailwind();
  const count = wonPositions.filter(isWinner).length;
  return (
    <View style={tw('flex-row items-center justify-between')}>
      {count > 0 ? (
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {strings('confirm.predict_claim.footer_top', { count })}
        </Text>
      ) : null}
      <AvatarStack
        maxStackedAvatars={3}
        size={AvatarSize.Sm}
        avatarPropsList={wonPositions.map(({ icon, title }) => ({
          variant: AvatarVariant.Token,
          name: title,
          imageSource: { uri: icon },
        }))}
      />
    </View>
  );
}

function SingleWin({ position }: { position: PredictPositionRecord }) {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row items-center gap-3')}>
      <PredictPicture image={position.icon} />
      <View style={tw('flex-1')}>
        <Text numberOfLines={2}>{position.title}</Text>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {position.outcome}
        </Text>
      </View>
    </View>
  );
}

export function PredictClaimFooter({ onConfirm, isAnswering, isDisabled }: ConfirmationFooterProps) {
  const tw = useTailwind();
  const { won, hasWon } = useClaimed();
  const [first] = won;
  const label = hasWon ? 'confirm' : won.length > 0 ? 'title' : 'clear';
  return (
    <View style={tw('gap-3 border-t-2 border-muted pt-3')}>
      {won.length > 1 ? <MultipleWinnings wonPositions={won} /> : first ? <SingleWin position={first} /> : null}
      <HeroButton
        isLoading={isAnswering}
        isDisabled={isDisabled}
        onPress={onConfirm}
        testID={ConfirmationSelectorsIDs.CONFIRM_BUTTON}
      >
        {strings(`predict.claim.${label}`)}
      </HeroButton>
    </View>
  );
}

/** Shown until the positions have loaded. */
export function PredictClaimLoader({ onBack }: ConfirmationLoaderProps) {
  const tw = useTailwind();
  return (
    <Screen title={strings('predict.claim.title')} onBack={onBack} testID={ConfirmationSelectorsIDs.LOADER}>
      <PredictClaimBackground />
      <View style={tw('items-center')}>
        <Skeleton width={200} height={70} />
      </View>
    </Screen>
  );
}

/** The confirmation of a claim. */
export const predictClaimView: ConfirmationView = {
  Info: PredictClaimInfo,
  Footer: PredictClaimFooter,
  getTitle: () => ({ title: strings('predict.claim.title') }),
  hasBackArrow: true,
  returnsToSource: true,
  showsOwnBatches: true,
  // The transaction of a Safe wallet is sent by its owner.
  isSentByOthers: ({ txParams }) => hasRelayedWallet(txParams.from),
};
