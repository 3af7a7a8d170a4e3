/*
 * Renders a scrolling row of pills inside a home section and leaves out those whose feature isn't
 * offered to the user. The store decides whether the section is enabled and which pills appear,
 * while an A/B test picks the icon style. A press is reported first and then handed to the
 * navigation hook.
 */
import { FontWeight, Text, TextVariant, Touchable, useTailwind } from '@nembra/design-system';
import { ScrollView } from 'react-native';
import { useSelector } from 'react-redux';
import { type HomepageSectionProps, HomepageSectionWrapper } from '~/components/UI/Homepage';
import { perpsAction } from '~/components/UI/Perps';
import { predictAction } from '~/components/UI/Predict';
import {
  HOMEPAGE_DISCOVERY_PILLS_AB_KEY,
  HOMEPAGE_DISCOVERY_PILLS_EXPOSURE_OPTIONS,
  HOMEPAGE_DISCOVERY_PILLS_VARIANTS,
} from '~/core/ABTests';
import { useABTest } from '~/hooks/useABTest';
import { strings } from '~/locales/i18n';
import { selectHomepageDiscoveryPillsEnabled } from '~/selectors/featureFlagController/home';
import type { RootState } from '~/store/types';
import { HomepageDiscoveryPillIcon } from './HomepageDiscoveryPillIcon';
import { type DiscoveryPillId, HOMEPAGE_DISCOVERY_PILL_IDS, HomepageDiscoveryPillsTestIds as ids } from './pills';
import { useHomepageDiscoveryPillsNavigation } from './useHomepageDiscoveryPillsNavigation';
import { usePillViewedEvent } from './usePillViewedEvent';

/**
 * Pills without an entry, here stocks and crypto, are shown whatever the state.
 */
const GATES: Partial<Record<DiscoveryPillId, (state: RootState) => boolean>> = {
  perpetuals: perpsAction.isOffered,
  predictions: predictAction.isOffered,
};

/** Four buttons on the home that open areas to discover. */
export function HomepageDiscoveryPills(section: HomepageSectionProps) {
  const tw = useTailwind();
  const isEnabled = useSelector(selectHomepageDiscoveryPillsEnabled);
  const { variant } = useABTest(
    HOMEPAGE_DISCOVERY_PILLS_AB_KEY,
    HOMEPAGE_DISCOVERY_PILLS_VARIANTS,
    HOMEPAGE_DISCOVERY_PILLS_EXPOSURE_OPTIONS,
  );
  const open = useHomepageDiscoveryPillsNavigation();
  const { trackPillTapped } = usePillViewedEvent();
  // Joined into one string because filter makes a new array on each run and useSelector compares
  // by reference, so an array would cause a render after every store change. Without predictions
  // the result is 'perpetuals,stocks,crypto'.
  const shown = useSelector((state: RootState) =>
    HOMEPAGE_DISCOVERY_PILL_IDS.filter((id) => GATES[id]?.(state) ?? true).join(),
  );
  // Filtering the constant list again keeps its order and the DiscoveryPillId type, which the
  // split strings have lost.
  const pills = HOMEPAGE_DISCOVERY_PILL_IDS.filter((id) => shown.split(',').includes(id));
  return (
    <HomepageSectionWrapper
      {...section}
      enabled={isEnabled}
      viewed
      isLoading={false}
      isEmpty={false}
      itemCount={pills.length}
      analyticsName="discovery_pills"
    >
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        style={tw('-mx-6')}
        contentContainerStyle={tw('gap-2 px-6')}
        testID={ids.CONTAINER}
      >
        {pills.map((id, position) => (
          <Touchable
            key={id}
            onPress={() => {
              // position is the index among the pills shown, not in the full list: stocks reports
              // 2 when all four are there, but 1 when predictions is left out.
              trackPillTapped(id, position);
              open(id);
            }}
            style={tw('min-h-12 flex-row items-center gap-2 rounded-full bg-section py-2 pl-3 pr-4')}
            pressedStyle={tw('opacity-50')}
            testID={ids.pill(id)}
          >
            <HomepageDiscoveryPillIcon pillId={id} iconStyle={variant.iconStyle} />
            <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium}>
              {strings(`homepage.pills.${id}`)}
            </Text>
          </Touchable>
        ))}
      </ScrollView>
    </HomepageSectionWrapper>
  );
}
