import { FontWeight, Text, TextButton, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { renderShortAddress } from '@nembra/primitives';
import type { VornDirectReferral, VornPublicConfig } from '@nembra/vorn-protocol';
import { useState } from 'react';
import { View } from 'react-native';
import { UNKNOWN_AMOUNT, useMaskHeld, writeAmount } from '~/components/UI/VornCommerce';
import {
  CollapsibleSection,
  CommunityRuler,
  LoadNotice,
  useVornTeam,
  type VornPageContext,
} from '~/components/UI/VornProgramme';
import { strings } from '~/locales/i18n';
import { VornMarketSelectorsIDs as IDs } from './testIds';

/** A user may have invited thousands, and rendering all at once would block the screen. */
const PAGE = 20;

/** The members that the wallet has invited, and their purchases. */
export function VornCommunityPerformance(props: VornPageContext) {
  const tw = useTailwind();
  const maskHeld = useMaskHeld();
  const team = useVornTeam(props);
  const { data, progress } = team;
  const [shown, setShown] = useState(PAGE);
  const write = (raw: string | undefined) => writeUsdt(raw, props.config, maskHeld);
  return (
    <CollapsibleSection
      label={strings('ecosystem.performance.title')}
      value={data ? (progress.level ?? strings('ecosystem.performance.no_level')) : undefined}
      testID={IDs.COMMUNITY}
    >
      <View style={tw('gap-4')}>
        <LoadNotice {...team} />
        {data ? (
          <CommunityRuler progress={progress} volume={write(data.communityUsdtRaw)} volumeTestID={IDs.LEVEL} />
        ) : null}
        {data?.directReferrals.length === 0 ? (
          <Text color={TextColor.TextAlternative}>{strings('ecosystem.performance.none')}</Text>
        ) : null}
        {data?.directReferrals.slice(0, shown).map((referral) => (
          <DirectReferralRow key={referral.wallet} referral={referral} write={write} />
        ))}
        {data && data.directReferrals.length > shown ? (
          <TextButton onPress={() => setShown(shown + PAGE)}>{strings('yield.ledger.more')}</TextButton>
        ) : null}
      </View>
    </CollapsibleSection>
  );
}

type DirectReferralRowProps = { referral: VornDirectReferral; write(raw: string | undefined): string };

function DirectReferralRow({ referral, write }: DirectReferralRowProps) {
  const tw = useTailwind();
  const { wallet, effective, principalUsdtRaw, branchPerformanceUsdtRaw } = referral;
  return (
    <View style={tw('gap-1 py-2')} testID={`vorn-performance-direct-referral-${wallet}`}>
      <View style={tw('flex-row justify-between gap-4')}>
        <Text fontWeight={FontWeight.Medium} accessibilityLabel={wallet}>
          {renderShortAddress(wallet)}
        </Text>
        <Text variant={TextVariant.BodySm} color={effective ? TextColor.SuccessDefault : TextColor.TextAlternative}>
          {strings(effective ? 'ecosystem.performance.effective' : 'ecosystem.performance.not_effective')}
        </Text>
      </View>
      <Fact
        label={strings('ecosystem.performance.referral_personal')}
        value={write(principalUsdtRaw)}
        testID={`vorn-performance-referral-personal-${wallet}`}
      />
      <Fact
        label={strings('ecosystem.performance.referral_branch')}
        value={write(branchPerformanceUsdtRaw)}
        testID={`vorn-performance-referral-branch-${wallet}`}
      />
    </View>
  );
}

function Fact({ label, value, testID }: { label: string; value: string; testID: string }) {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row justify-between gap-4')}>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {label}
      </Text>
      <Text variant={TextVariant.BodySm} testID={testID}>
        {value}
      </Text>
    </View>
  );
}

const writeUsdt = (raw: string | undefined, { usdtDecimals }: VornPublicConfig, mask: (text: string) => string) =>
  raw === undefined ? UNKNOWN_AMOUNT : `${mask(writeAmount(raw, usdtDecimals))} USDT`;
