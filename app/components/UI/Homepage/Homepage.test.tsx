import { useNavigation } from '@react-navigation/native';
import { createRef, useMemo } from 'react';
import { Text, View } from 'react-native';
import { afterEach, expect, it, vi } from 'vitest';
import { HOMEPAGE_ACTION_BUTTONS_GRID_AB_KEY } from '~/core/ABTests';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { stateWithAssets, toAssetsState } from '~/test/assetsState';
import { renderScreen } from '~/test/renderScreen';
import { analytics } from '~/util/analytics';
import {
  HomepageActionButtonsGrid,
  HomepageScrollView,
  HomepageSectionWrapper,
  type HomepageSectionWrapperProps,
  type SectionRefreshHandle,
  useHomeDeepLinkEffects,
} from './index';

afterEach(() => {
  vi.restoreAllMocks();
});

function watchEvents(name: string) {
  const track = vi.spyOn(analytics, 'trackEvent').mockImplementation(() => {});
  return () => track.mock.calls.filter(([event]) => event.name === name).map(([event]) => event.properties);
}

function Section({ name, ...props }: { name: string } & Partial<HomepageSectionWrapperProps>) {
  const facts = { isLoading: false, isEmpty: false, itemCount: 1, sectionIndex: 0, totalSectionsLoaded: 5 };
  return (
    <HomepageSectionWrapper enabled viewed refresh={async () => {}} analyticsName={name} {...facts} {...props}>
      <Text style={{ height: 100 }}>{name}</Text>
    </HomepageSectionWrapper>
  );
}

it('reports each loaded section once a visit, when it becomes visible', async () => {
  const events = watchEvents('Home Viewed');
  const seen = () => events().map((event) => `${event.section_name} ${event.visit_number} ${event.entry_point}`);
  const hidden = createRef<SectionRefreshHandle>();
  const refresh = async () => {};
  const screen = await renderScreen(() => (
    <HomepageScrollView isRefreshing={false} onRefresh={refresh}>
      <Section name="hidden" enabled={false} ref={hidden} refresh={refresh} />
      <Section name="unreported" viewed={false} />
      <Section name="loading" isLoading />
      <Section name="top" />
      <View style={{ height: 2000 }} />
      <Section name="bottom" />
    </HomepageScrollView>
  ));
  await expect.poll(seen).toEqual(['top 1 app_opened']);
  expect(hidden.current?.refresh).toBe(refresh);

  NavigationHolder.navigation?.navigate('Asset');
  await expect.element(screen.getByText('top')).not.toBeVisible();
  NavigationHolder.navigation?.goBack();
  await expect.poll(seen).toEqual(['top 1 app_opened', 'top 2 navigated_back']);

  screen.getByText('bottom').element().scrollIntoView();
  await expect.poll(seen).toEqual(['top 1 app_opened', 'top 2 navigated_back', 'bottom 2 navigated_back']);
});

it.each([
  { variant: 'control', labels: ['Send', 'Receive', 'Swap'], position: 1 },
  { variant: 'treatment', labels: ['Swap', 'Send', 'Receive'], position: 2 },
])(
  'reports the place of a button as the $variant shows it; offline only Receive works',
  async ({ variant, labels, position }) => {
    const events = watchEvents('Action Button Clicked');
    const open = vi.fn();
    const actions = { swap: { open }, send: { open }, receive: { open, worksOffline: true } };
    const controllers = {
      ConnectivityController: { connectivityStatus: 'offline' },
      RemoteFeatureFlagController: { remoteFeatureFlags: { [HOMEPAGE_ACTION_BUTTONS_GRID_AB_KEY]: variant } },
    };
    const state = stateWithAssets(toAssetsState([]), { controllers });
    const screen = await renderScreen(() => <HomepageActionButtonsGrid actions={actions} />, { state });

    await screen.getByRole('button', { name: 'Receive' }).click();
    expect(
      screen
        .getByRole('button')
        .elements()
        .map(({ textContent }) => textContent),
    ).toEqual(labels);
    await expect.element(screen.getByRole('button', { name: 'Send' })).toBeDisabled();
    expect(open).toHaveBeenCalledOnce();
    expect(events()).toEqual([
      { action_name: 'receive', action_position: position, button_label: 'Receive', location: 'home' },
    ]);
  },
);

it.each([
  { isPerpsEnabled: true, opened: 'perps' },
  { isPerpsEnabled: false, opened: 'networks' },
])('a link that asks for both opens $opened, once', async ({ isPerpsEnabled, opened }) => {
  const open = vi.fn();
  const screen = await renderScreen(() => <LinkTarget isPerpsEnabled={isPerpsEnabled} open={open} />, {
    params: { shouldSelectPerpsTab: true, openNetworkSelector: true },
  });
  await expect.poll(() => screen.getRoute()?.params).toEqual({ shouldSelectPerpsTab: null, openNetworkSelector: null });
  expect(open.mock.calls).toEqual([[opened]]);
});

function LinkTarget({ isPerpsEnabled, open }: { isPerpsEnabled: boolean; open: (what: string) => void }) {
  const ways = useMemo(
    () => ({ onPerpsTabSelected: () => open('perps'), onNetworkSelectorSelected: () => open('networks') }),
    [open],
  );
  useHomeDeepLinkEffects({ isPerpsEnabled, navigation: useNavigation(), ...ways });
  return null;
}
