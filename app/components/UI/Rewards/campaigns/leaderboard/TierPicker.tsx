/*
 * Lets the user pick a leaderboard tier through a select sheet in the root modal flow. The choice
 * is not handed back to the parent: it is dispatched to the store under the campaign id, where
 * useOndoLeaderboard selects it and returns the matching entries.
 */
import { FilterButton, Icon, IconSize } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { useDispatch } from 'react-redux';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { setOndoCampaignLeaderboardSelectedTier } from '~/reducers/rewards';
import { REWARDS_VIEW_SELECTORS as ids } from '../../testIds';
import { trackRewardsButton } from '../../utils/trackRewardsButton';

const TIER_NAMES = {
  STARTER: 'rewards.ondo_campaign_leaderboard.tier_starter',
  MID: 'rewards.ondo_campaign_leaderboard.tier_mid',
  UPPER: 'rewards.ondo_campaign_leaderboard.tier_upper',
} as const;

/** Returns the translated name of a tier, or its own name if there is no translation. */
export function formatTierDisplayName(tier: string): string {
  // The lookup ignores case, so "mid" and "MID" get the same translation. An unknown tier is
  // returned with its original spelling.
  const name = tier.toUpperCase();
  return Object.hasOwn(TIER_NAMES, name) ? strings(TIER_NAMES[name as keyof typeof TIER_NAMES]) : tier;
}

type TierPickerProps = { campaignId: string; tiers: readonly string[]; tier: string };

/** Lets the user choose which tier the holding campaign's leaderboard shows. */
export function TierPicker({ campaignId, tiers, tier }: TierPickerProps) {
  const dispatch = useDispatch();
  const { navigate } = useNavigation<NavigationReference>();
  // The sheet shows translated labels, but each option's value stays the raw tier name. That
  // matters because useOndoLeaderboard uses the stored value as a key into the board's tiers.
  const open = () => {
    trackRewardsButton('ondo_campaign_leaderboard_tier_select');
    navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, {
      screen: RouteNames.MODAL.REWARDS_SELECT_SHEET,
      params: {
        title: strings('rewards.ondo_campaign_leaderboard.select_tier'),
        options: tiers.map((value) => ({ value, label: formatTierDisplayName(value) })),
        selectedValue: tier,
        // Storing the tier per campaign keeps a choice made in one campaign from affecting
        // another.
        onSelect: (value: string) => dispatch(setOndoCampaignLeaderboardSelectedTier({ campaignId, tier: value })),
      },
    });
  };
  // This label is both the button's text and part of its accessibility label, so a screen reader
  // hears the current tier along with the purpose of the button.
  const label = formatTierDisplayName(tier);
  return (
    <View style={{ alignItems: 'flex-start' }}>
      <FilterButton
        onPress={open}
        accessibilityLabel={`${strings('rewards.ondo_campaign_leaderboard.select_tier')}: ${label}`}
        endAccessory={<Icon name="ArrowDown" size={IconSize.Sm} />}
        testID={ids.TIER_PICKER}
      >
        {label}
      </FilterButton>
    </View>
  );
}
