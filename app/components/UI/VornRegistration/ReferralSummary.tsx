import { Box, FontFamily, FontWeight, Text, TextColor, TextVariant } from '@nembra/design-system';
import { renderShortAddress } from '@nembra/primitives';
import type { VornReferralProfile } from '@nembra/vorn-protocol';
import { strings, type TextKey } from '~/locales/i18n';

/** A wallet's place in the referral tree. */
export function ReferralSummary({ profile, testID }: { profile: VornReferralProfile; testID?: string }) {
  const { network, chainId, wallet, inviterWallet, depth, bound } = profile;
  return (
    <Box twClassName="w-full gap-3 rounded-2xl bg-section p-5" testID={testID}>
      <Text variant={TextVariant.HeadingSm} fontWeight={FontWeight.Medium} accessibilityRole="header">
        {strings('onboarding_success.referral_summary_title')}
      </Text>
      <Row label="onboarding_success.referral_network" value={network} />
      <Row label="onboarding_success.referral_chain_id" value={chainId} />
      <Row label="onboarding_success.referral_wallet" address={wallet} />
      <Row label="onboarding_success.referral_inviter_wallet" address={inviterWallet} />
      <Row label="onboarding_success.referral_depth" value={depth} />
      <Row
        label="onboarding_success.referral_bound"
        value={strings(bound ? 'onboarding_success.referral_yes' : 'onboarding_success.referral_no')}
      />
    </Box>
  );
}

function Row({ label, value, address }: { label: TextKey; value?: string | number; address?: string }) {
  return (
    <Box accessible twClassName="flex-row items-center justify-between gap-4">
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {strings(label)}
      </Text>
      <Text
        variant={TextVariant.BodySm}
        fontFamily={address ? FontFamily.Mono : undefined}
        numberOfLines={1}
        ellipsizeMode="middle"
        accessibilityLabel={address}
        twClassName="shrink text-right"
      >
        {address ? renderShortAddress(address) : (value ?? strings('onboarding_success.referral_not_available'))}
      </Text>
    </Box>
  );
}
