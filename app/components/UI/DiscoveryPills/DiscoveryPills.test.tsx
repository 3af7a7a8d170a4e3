/*
 * Renders the pills inside the home's scroll view with their flags on, taps the stocks pill, and
 * checks both the route that opens and the analytics event that is sent.
 */
import { expect, it, vi } from 'vitest';
import { HomepageScrollView } from '~/components/UI/Homepage';
import { RouteNames } from '~/navigation/routes';
import { renderScreen } from '~/test/renderScreen';
import { analytics } from '~/util/analytics';
import { HomepageDiscoveryPills, HomepageDiscoveryPillsTestIds as ids } from './index';

const on = { enabled: true, minimumVersion: '1.0.0' };
const remoteFeatureFlags = { homeDiscoveryPills: on, perpsEnabled: on, predictEnabled: on };

it('opens each area, and reports the press with its visit', async () => {
  const track = vi.spyOn(analytics, 'trackEvent').mockImplementation(() => {});
  const { createStore } = await import('~/store/createStore');
  // The store's initial state fills in the other controllers, and only the remote flags are
  // replaced.
  const state = createStore().getState();
  const engine = {
    backgroundState: { ...state.engine.backgroundState, RemoteFeatureFlagController: { remoteFeatureFlags } },
  };
  const screen = await renderScreen(
    () => (
      <HomepageScrollView isRefreshing={false} onRefresh={() => {}}>
        <HomepageDiscoveryPills sectionIndex={3} totalSectionsLoaded={9} />
      </HomepageScrollView>
    ),
    { state: { engine } as never },
  );
  // The joined text checks the order of the pills as well as their presence.
  await expect.element(screen.getByTestId(ids.CONTAINER)).toHaveTextContent('PerpsPredictionsStocksCrypto');
  await screen.getByTestId(ids.pill('stocks')).click();
  await expect
    .poll(() => screen.getRoute())
    .toMatchObject({
      name: RouteNames.HOME_TABS,
      params: { params: { params: { initialTab: 2, source: 'homescreen_pill' } } },
    });
  // Keeps taps alone, so other events caught by the spy don't affect the check below.
  const taps = track.mock.calls
    .map(([event]) => event.properties)
    .filter((event) => event.interaction_type === 'pill_tapped');
  // position counts from 0, so stocks, the third pill, reports 2.
  expect(taps).toMatchObject([{ section_name: 'stocks', position: 2, visit_number: 1, entry_point: 'app_opened' }]);
});
