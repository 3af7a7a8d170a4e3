/*
 * Shows a referral profile as one sentence, with the single values in an accordion below.
 * `describeRegistration` picks the sentence, and `Row` lays out each value and shortens addresses.
 * It keeps no state of its own and fetches nothing.
 */
import { Box, FontFamily, Text, TextColor, TextVariant } from '@nembra/design-system';
import { renderShortAddress } from '@nembra/primitives';
import type { VornReferralProfile } from '@nembra/vorn-protocol';
import { Accordion } from '~/component-library/components/Accordions/Accordion';
import { strings, type TextKey } from '~/locales/i18n';

/** A wallet's place in the referral tree: a short summary, with collapsed details. */
export function ReferralSummary({ profile, testID }: { profile: VornReferralProfile; testID?: string }) {
  // The profile may lack some of these values; `Row` then shows a text for "not available".
  const { network, chainId, wallet, inviterWallet, depth, bound } = profile;
  return (
    <Box twClassName="w-full gap-3 rounded-2xl bg-section p-5" testID={testID}>
      <Text>{describeRegistration(profile)}</Text>
      <Accordion title={strings('onboarding_success.referral_summary_title')} horizontalAlignment="Start">
        <Box twClassName="gap-3 pt-3">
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
      </Accordion>
    </Box>
  );
}

/**
 * Names the inviter only if the wallet is bound and the inviter's address is known. A bound wallet
 * without an inviter gets the same sentence as an unbound one.
 */
function describeRegistration({ bound, inviterWallet }: VornReferralProfile): string {
  return bound && inviterWallet
    ? strings('onboarding_success.referral_invited', { inviter: renderShortAddress(inviterWallet) })
    : strings('onboarding_success.referral_uninvited');
}

/**
 * Takes either `value` or `address`. An address is shortened and set in a monospaced font, while
 * its accessibility label keeps it in full. `??` lets a depth of 0 appear as 0; with `||` it would
 * read as not available.
 */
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
