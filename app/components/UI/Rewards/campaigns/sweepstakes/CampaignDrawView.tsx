import {
  CopyButton,
  FontFamily,
  KeyValueRow,
  ListItem,
  Screen,
  SectionHeader,
  Skeleton,
  Text,
  TextButton,
  TextColor,
  useTailwind,
} from '@nembra/design-system';
import type { DrawProof } from '@nembra/rewards-controller';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { clipboard } from '~/platform/clipboard';
import { useParams } from '~/util/navigation/navUtils';
import { useTrackRewardsPageView } from '../../hooks/useTrackRewardsPageView';
import { RewardsErrorBanner } from '../../parts/banners';
import { REWARDS_VIEW_SELECTORS as ids } from '../../testIds';
import { formatPoints } from '../../utils/formatUtils';
import { openPartnerLink } from '../../utils/openPartnerLink';
import { formatWholeUsd } from '../formatWholeUsd';
import { useCampaignResource } from '../useCampaignResource';

/** Shows who has won a draw, and how it can be verified. */
export function CampaignDrawView() {
  const { goBack } = useNavigation();
  const { campaignId } = useParams<{ campaignId: string }>();
  const {
    data: proof,
    isLoading,
    hasError,
    refetch,
  } = useCampaignResource('moneyAccountSweepstakesDrawProofs', campaignId);
  useTrackRewardsPageView({ page_type: 'money_account_sweepstakes_draw', campaign_id: campaignId });
  return (
    <Screen title={strings('rewards.draw.title')} onBack={goBack} testID={ids.DRAW}>
      {hasError ? (
        <RewardsErrorBanner
          title={strings('rewards.draw.error_title')}
          description={strings('rewards.error.no_answer')}
          confirmButtonLabel={strings('rewards.try_again')}
          onConfirm={() => void refetch()}
        />
      ) : null}
      {proof ? (
        <Draw proof={proof} />
      ) : isLoading ? (
        <Skeleton height={72} />
      ) : hasError ? null : (
        <Text color={TextColor.TextAlternative}>{strings('rewards.draw.pending')}</Text>
      )}
    </Screen>
  );
}

function Draw({ proof }: { proof: DrawProof }) {
  const tw = useTailwind();
  const { explanation, originalDraw, finalWinners, adjustmentTrail, addressProof } = proof;
  return (
    <View style={tw('gap-6')}>
      <View>
        <SectionHeader title={strings('rewards.draw.winners')} />
        {finalWinners.map(({ entry, referralCode, prizeUsd }) => (
          <ListItem
            key={`${entry} ${referralCode}`}
            title={referralCode}
            titleProps={{ fontFamily: FontFamily.Mono }}
            description={strings('rewards.draw.entry', { number: formatPoints(entry) })}
            value={formatWholeUsd(prizeUsd)}
          />
        ))}
      </View>
      {adjustmentTrail.length > 0 ? (
        <View style={tw('gap-2')}>
          <SectionHeader title={strings('rewards.draw.changes')} />
          {adjustmentTrail.map(({ removed, replacement, reason }) => (
            <Text key={removed} color={TextColor.TextAlternative}>
              {replacement
                ? strings('rewards.draw.replaced', { removed, replacement, reason })
                : strings('rewards.draw.removed', { removed, reason })}
            </Text>
          ))}
        </View>
      ) : null}
      <View style={tw('gap-2')}>
        <SectionHeader title={strings('rewards.draw.check')} />
        <Text color={TextColor.TextAlternative}>{explanation}</Text>
        <KeyValueRow
          variant="input"
          keyLabel={strings('rewards.draw.entries')}
          value={formatPoints(originalDraw.totalEntries)}
        />
        <Digest label={strings('rewards.draw.seed')} value={originalDraw.seed} />
        <Digest label={strings('rewards.draw.root')} value={addressProof.root} />
        <KeyValueRow
          variant="input"
          keyLabel={strings('rewards.draw.drawn_first')}
          value={originalDraw.winners.map(({ referralCode }) => referralCode).join(', ')}
        />
        {addressProof.url?.startsWith('https://') ? (
          <TextButton endIconName="Export" onPress={() => openPartnerLink(addressProof.url)}>
            {strings('rewards.draw.list')}
          </TextButton>
        ) : null}
      </View>
    </View>
  );
}

const Digest = ({ label, value }: { label: string; value: string }) => (
  <KeyValueRow
    variant="input"
    keyLabel={label}
    value={value.length > 20 ? `${value.slice(0, 10)}…${value.slice(-8)}` : value}
    valueTextProps={{ fontFamily: FontFamily.Mono }}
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
