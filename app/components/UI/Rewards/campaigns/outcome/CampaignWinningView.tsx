import {
  Button,
  CopyButton,
  Figure,
  KeyValueRow,
  Screen,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { buildSettings } from '~/platform/build-settings';
import { clipboard } from '~/platform/clipboard';
import { links } from '~/platform/links';
import { useParams } from '~/util/navigation/navUtils';
import { useTrackRewardsPageView } from '../../hooks/useTrackRewardsPageView';
import { REWARDS_VIEW_SELECTORS as ids } from '../../testIds';
import { formatWholeUsd } from '../formatWholeUsd';
import { useCampaignParticipantStatus } from '../useCampaigns';
import { composeWinningMail } from './composeWinningMail';
import {
  ONDO_OUTCOME,
  type OutcomeKind,
  PERPS_TRADING_OUTCOME,
  PREDICT_THE_PITCH_OUTCOME,
  SWEEPSTAKES_OUTCOME,
} from './outcomeKinds';

/** The address for winners, unless their prize has its own. */
export const REWARDS_WINNER_CONTACT_EMAIL = buildSettings.rewardsWinnerEmail;

export const OndoCampaignWinningView = () => <CampaignWinningView kind={ONDO_OUTCOME} />;
export const PerpsTradingCampaignWinningView = () => <CampaignWinningView kind={PERPS_TRADING_OUTCOME} />;
export const PredictThePitchCampaignWinningView = () => <CampaignWinningView kind={PREDICT_THE_PITCH_OUTCOME} />;
export const SweepstakesCampaignWinningView = () => <CampaignWinningView kind={SWEEPSTAKES_OUTCOME} />;

/** Shows the member's prize, and how to get it. */
function CampaignWinningView({ kind }: { kind: OutcomeKind }) {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { campaignId, campaignName } = useParams<{ campaignId: string; campaignName: string }>();
  useTrackRewardsPageView({ page_type: 'campaign_winning', campaign_id: campaignId });
  // The outcome is requested only for participants, and after a restart that status has to be loaded first.
  const { status } = useCampaignParticipantStatus(campaignId);
  const { outcome, isLoading } = kind.useOutcome(campaignId);

  if (outcome?.status !== 'won') {
    return (
      <Screen title={campaignName} onBack={goBack} testID={ids.WINNING}>
        {isLoading || !status ? (
          <Skeleton height={64} width={220} />
        ) : (
          <Text color={TextColor.TextAlternative}>{strings('rewards.campaign_winning.unknown')}</Text>
        )}
      </Screen>
    );
  }

  const { prizeUsd, rank, winningCode } = outcome;
  const prizeEmail = outcome.prizeEmail ?? REWARDS_WINNER_CONTACT_EMAIL;
  const mail = composeWinningMail({ campaignName, winningCode, prizeEmail });
  return (
    <Screen
      title={campaignName}
      onBack={goBack}
      footer={
        // Without a mail app nothing opens, so the address and the code are also shown above.
        <Button isFullWidth onPress={() => void links.open(mail).catch(() => undefined)} testID={ids.WINNING_MAIL}>
          {strings('rewards.campaign_winning.write')}
        </Button>
      }
      testID={ids.WINNING}
    >
      <View style={tw('gap-6')}>
        <View style={tw('gap-2')}>
          {prizeUsd ? (
            <Figure amount={formatWholeUsd(prizeUsd)} testID={ids.WINNING_PRIZE} />
          ) : (
            <Text variant={TextVariant.HeadingLg}>{strings('rewards.campaign_outcome.won')}</Text>
          )}
          <Text color={TextColor.TextAlternative}>
            {rank
              ? strings('rewards.campaign_winning.rank', { rank })
              : strings('rewards.campaign_winning.description')}
          </Text>
        </View>
        <Text>{strings('rewards.campaign_winning.how')}</Text>
        <View>
          <CopyRow label={strings('rewards.campaign_winning.email')} value={prizeEmail} />
          {winningCode ? <CopyRow label={strings('rewards.campaign_winning.code')} value={winningCode} /> : null}
        </View>
      </View>
    </Screen>
  );
}

const CopyRow = ({ label, value }: { label: string; value: string }) => (
  <KeyValueRow
    variant="input"
    keyLabel={label}
    value={value}
    valueEndAccessory={
      <CopyButton
        size="sm"
        copyText={value}
        onCopy={(text) => clipboard.write(text)}
        accessibilityLabel={strings('rewards.copy', { what: label })}
      />
    }
  />
);
